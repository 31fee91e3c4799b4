namespace Trelm.Battle;

/// <summary>
/// Draws the model in a later render queue than usual, as long as this is needed. The render queue belongs to the material, so all models
/// with the same material are drawn later, too.
/// </summary>
public partial class ProduceBuildingAnimCtrl
{
    /// <summary>Shader value of the depth test "not equal", for a model that is drawn late.</summary>
    const float NotEqual = 6f;

    /// <summary>Shader value of the usual depth test "less".</summary>
    const float Less = 2f;

    static readonly ShaderProperty depthTest = "_ZTest";

    /// <summary>
    /// The materials that are drawn late, each with its usual render queue and the number of renderers that need the late drawing.
    /// </summary>
    static readonly Dictionary<Material, (int Queue, int Users)> drawnLate = [];

    /// <summary>The renderers of this model that are drawn late, with their materials.</summary>
    readonly List<(Renderer Renderer, Material Material)> lateRenderers = [];

    static ProduceBuildingAnimCtrl() => App.RunEnded += drawnLate.Clear;

    /// <summary>Draws the model in the given render queue, until <see cref="ClearDrawAfterFwdAlpha"/> is called.</summary>
    public void SetDrawAfterFwdAlpha(int renderQueue)
    {
        ClearDrawAfterFwdAlpha();
        foreach (var renderer in Object.GetAllBelow<Renderer>())
        {
            var hasMesh = renderer is MeshRenderer or SkinnedMeshRenderer;
            if (!hasMesh || renderer.SharedMaterial is not { } material) continue;
            var isDrawnLate = drawnLate.TryGetValue(material, out var known);
            drawnLate[material] = isDrawnLate ? known with { Users = known.Users + 1 } : (material.RenderQueue, 1);
            material.RenderQueue = renderQueue;
            SetDepthTest(renderer, NotEqual);
            lateRenderers.Add((renderer, material));
        }
    }

    /// <summary>
    /// Ends the late drawing of this model. A material returns to its usual render queue when no other model needs it in the late one.
    /// </summary>
    public void ClearDrawAfterFwdAlpha()
    {
        foreach (var (renderer, material) in lateRenderers)
        {
            if (renderer.IsAlive()) SetDepthTest(renderer, Less);
            if (!drawnLate.TryGetValue(material, out var known)) continue;
            if (known.Users > 1)
            {
                drawnLate[material] = known with { Users = known.Users - 1 };
                continue;
            }
            drawnLate.Remove(material);
            if (material.IsAlive()) material.RenderQueue = known.Queue;
        }
        lateRenderers.Clear();
    }

    /// <summary>Sets the depth test of a renderer. Its other shader values stay as they are.</summary>
    static void SetDepthTest(Renderer renderer, float test)
    {
        renderer.GetBlock(cachedMatProperty);
        cachedMatProperty.SetFloat(depthTest, test);
        renderer.SetBlock(cachedMatProperty);
    }
}

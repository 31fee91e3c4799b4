namespace Trelm.Battle;

/// <summary>
/// Lets scripts draw the model later than usual, in front of all objects that are drawn before it. The render queue belongs to the
/// material, so all models with the same material are drawn later, too.
/// </summary>
public partial class ProduceBuildingAnimCtrl
{
    static readonly ShaderProperty depthTest = "_ZTest";

    /// <summary>
    /// The materials that are drawn later than usual, each with its usual render queue and the number of renderers that require this.
    /// </summary>
    static readonly Dictionary<Material, (int Queue, int Users)> drawnLate = [];

    /// <summary>The renderers of this model while it is drawn later than usual, with their materials.</summary>
    readonly List<(Renderer Renderer, Material Material)> lateRenderers = [];

    static ProduceBuildingAnimCtrl() => App.RunEnded += drawnLate.Clear;

    /// <summary>Draws the model in the given render queue, until <see cref="ClearDrawAfterFwdAlpha"/> is called.</summary>
    /// <param name="renderQueue">A number above the usual one. Objects in a higher queue are drawn later.</param>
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
            // With NotEqual, objects in front of the model do not hide it. Only parts at exactly the depth of another object are left out.
            SetDepthTest(renderer, DepthTest.NotEqual);
            lateRenderers.Add((renderer, material));
        }
    }

    /// <summary>
    /// Ends the effect of <see cref="SetDrawAfterFwdAlpha"/>. A material returns to its usual render queue when no other model needs the
    /// later queue.
    /// </summary>
    public void ClearDrawAfterFwdAlpha()
    {
        foreach (var (renderer, material) in lateRenderers)
        {
            // With Less, objects in front of the model hide it again.
            if (renderer.IsAlive()) SetDepthTest(renderer, DepthTest.Less);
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
    static void SetDepthTest(Renderer renderer, DepthTest test)
    {
        renderer.GetBlock(cachedMatProperty);
        cachedMatProperty.SetFloat(depthTest, (float)test);
        renderer.SetBlock(cachedMatProperty);
    }
}

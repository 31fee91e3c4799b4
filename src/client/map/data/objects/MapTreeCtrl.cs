using Trelm.Foundation;
using Trelm.Hexagons;

namespace Trelm.Map;

/// <summary>
/// Makes a tree translucent while figures, such as soldiers, stand in it. The component belongs to the object with the tree's renderer or
/// to a child of that object.
/// </summary>
public sealed class MapTreeCtrl : Updatable, ITriggered
{
    const string FigureTag = "ColliderInstanced";

    /// <summary>
    /// In each frame, the opacity changes by the fraction Step of the remaining difference. When the difference is less than Near, the
    /// opacity is set to its target.
    /// </summary>
    const float Step = 0.1f, Near = 0.01f;

    /// <summary>Shared by all trees. This is possible because each renderer copies the values.</summary>
    static readonly PropertyBlock treeMatPropBlock = new();

    [Serialised] float fadeOutAlpha = 0.3f;

    float targetAlpha = 1f, currentAlpha = 1f;

    /// <summary>Number of figures in the tree.</summary>
    int colliderCount;

    MeshRenderer? objDynamicRender;

    public MeshRenderer? cachedRender
    {
        get
        {
            if (objDynamicRender == null) objDynamicRender = Get<MeshRenderer>() ?? Transform.Parent?.Object.Get<MeshRenderer>();
            return objDynamicRender;
        }
    }

    /// <summary>The trees whose opacity is changing. Only these are ticked, because there are thousands of trees.</summary>
    static UpdateGroup Fading => UpdateGroupT<MapTreeCtrl, EnumOnlyUpdate>.Instance;

    /// <summary>Makes the tree opaque at once.</summary>
    public void InitSetAlpha()
    {
        Fading.UnRegister(this);
        colliderCount = 0;
        targetAlpha = currentAlpha = 1f;
        UpdateAlpha();
    }

    /// <summary>Applies the current opacity to the renderer.</summary>
    public void UpdateAlpha()
    {
        if (cachedRender is not { } renderer) return;
        treeMatPropBlock.SetFloat(MapShader.AlphaScale, currentAlpha);
        // Opaque trees get no values of their own, so that many of them can be drawn in one call.
        renderer.SetBlock(currentAlpha < 1f ? treeMatPropBlock : null);
    }

    public void OnTriggerEnter(Collider other)
    {
        if (IsFigure(other) && colliderCount++ == 0) FadeTo(fadeOutAlpha);
    }

    public void OnTriggerExit(Collider other)
    {
        if (!IsFigure(other)) return;
        colliderCount = Math.Max(0, colliderCount - 1);
        if (colliderCount == 0) FadeTo(1f);
    }

    public override void Tick()
    {
        // While the tree is not visible, keep its opacity as it is.
        if (cachedRender is { IsVisible: false }) return;
        var way = targetAlpha - currentAlpha;
        if (MathF.Abs(way) >= Near) currentAlpha += way * Step;
        else
        {
            currentAlpha = targetAlpha;
            Fading.UnRegister(this);
        }
        UpdateAlpha();
    }

    protected override void OnEnabled() => InitSetAlpha();
    protected override void OnDisabled() => Fading.UnRegister(this);

    static bool IsFigure(Collider other) => other.Object.Tag == FigureTag && other.Object.Layer != LayerDataMgr.layerVegetation;

    void FadeTo(float alpha)
    {
        targetAlpha = alpha;
        if (Fading.IndexOf(this) < 0) Fading.Register(this);
    }
}

using Trelm.Foundation;
using Trelm.Hexagons;

namespace Trelm.Map;

/// <summary>
/// Makes a tree translucent while figures, such as soldiers, stand in it. The component belongs to the object with the tree's renderer or
/// to a child of that object.
/// </summary>
public sealed class MapTreeCtrl : Updatable, ITriggered
{
    /// <summary>Tag of the colliders that belong to figures.</summary>
    const string FigureTag = "ColliderInstanced";

    /// <summary>Fraction of the remaining difference by which the opacity changes in each frame.</summary>
    const float FadeStep = 0.1f;

    /// <summary>When the remaining difference is smaller than this, the opacity is set to its target.</summary>
    const float SmallestDifference = 0.01f;

    /// <summary>Shared by all trees. This is possible because each renderer copies the values.</summary>
    static readonly PropertyBlock treeMatPropBlock = new();

    /// <summary>Opacity of a tree with figures in it.</summary>
    [Serialised] float fadeOutAlpha = 0.3f;

    float targetAlpha = 1f, currentAlpha = 1f;

    /// <summary>Number of figures, such as soldiers, that stand in the tree at the moment.</summary>
    int colliderCount;

    MeshRenderer? objDynamicRender;

    /// <summary>The renderer of the tree, which is searched for when it is first needed.</summary>
    public MeshRenderer? cachedRender
    {
        get
        {
            if (objDynamicRender == null) objDynamicRender = Get<MeshRenderer>() ?? Transform.Parent?.Object.Get<MeshRenderer>();
            return objDynamicRender;
        }
    }

    /// <summary>The trees whose opacity is changing. Only these are ticked, because there are thousands of trees.</summary>
    static UpdateGroup FadingTrees => UpdateGroupT<MapTreeCtrl, EnumOnlyUpdate>.Instance;

    /// <summary>Makes the tree opaque at once.</summary>
    public void InitSetAlpha()
    {
        FadingTrees.UnRegister(this);
        colliderCount = 0;
        targetAlpha = 1f;
        currentAlpha = 1f;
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
        if (!IsFigure(other)) return;
        colliderCount++;
        if (colliderCount == 1) FadeTo(fadeOutAlpha);
    }

    public void OnTriggerExit(Collider other)
    {
        if (!IsFigure(other)) return;
        colliderCount = Math.Max(0, colliderCount - 1);
        if (colliderCount == 0) FadeTo(1f);
    }

    /// <summary>Moves the opacity towards its target. The tree is no longer ticked once the target is reached.</summary>
    public override void Tick()
    {
        // While the tree is not visible, keep its opacity as it is.
        if (cachedRender is { IsVisible: false }) return;
        var difference = targetAlpha - currentAlpha;
        if (MathF.Abs(difference) >= SmallestDifference)
        {
            currentAlpha += difference * FadeStep;
        }
        else
        {
            currentAlpha = targetAlpha;
            FadingTrees.UnRegister(this);
        }
        UpdateAlpha();
    }

    protected override void OnEnabled() => InitSetAlpha();
    protected override void OnDisabled() => FadingTrees.UnRegister(this);

    /// <summary>Returns true when a collider belongs to a figure. Vegetation is no figure, whatever tag it has.</summary>
    static bool IsFigure(Collider other) => other.Object.Tag == FigureTag && other.Object.Layer != LayerDataMgr.layerVegetation;

    /// <summary>Starts to change the opacity of the tree.</summary>
    void FadeTo(float alpha)
    {
        targetAlpha = alpha;
        var isFading = FadingTrees.IndexOf(this) >= 0;
        if (!isFading) FadingTrees.Register(this);
    }
}

using Trelm.Foundation;
using Trelm.Hexagons;

namespace Trelm.Map;

/// <summary>Lets a tree fade while figures stand in it. It sits with the tree's renderer, or on a child of it.</summary>
public sealed class MapTreeCtrl : Updatable, ITriggered
{
    const string FigureTag = "ColliderInstanced";

    /// <summary>Of the way to go, in each frame; below the second it is gone at once.</summary>
    const float Step = 0.1f, Near = 0.01f;

    /// <summary>One for all: each renderer keeps a copy.</summary>
    static readonly PropertyBlock treeMatPropBlock = new();

    [Serialised] float fadeOutAlpha = 0.3f;

    float targetAlpha = 1f, currentAlpha = 1f;

    /// <summary>Figures in the tree.</summary>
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

    /// <summary>Only those that fade are ticked: trees stand about by the thousand.</summary>
    static UpdateGroup Fading => UpdateGroupT<MapTreeCtrl, EnumOnlyUpdate>.Instance;

    /// <summary>Shows the tree in full at once.</summary>
    public void InitSetAlpha()
    {
        Fading.UnRegister(this);
        colliderCount = 0;
        targetAlpha = currentAlpha = 1f;
        UpdateAlpha();
    }

    public void UpdateAlpha()
    {
        if (cachedRender is not { } renderer) return;
        treeMatPropBlock.SetFloat(MapShader.AlphaScale, currentAlpha);
        // trees without a value of their own are drawn together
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
        // out of sight it keeps its look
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

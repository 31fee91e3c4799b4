namespace Trelm.UI;

/// <summary>A root of signs in the world. It brings as many panels as its signs fill, and hangs a new sign into the first one with room.</summary>
[Exposed]
public sealed class UI3DPanelMgr : Component
{
    /// <summary>The depth test that everything passes: no figure hides a sign.</summary>
    const float Always = 8f;

    static readonly ShaderProperty depthTest = "_ZTest";

    /// <summary>Signs that a panel takes.</summary>
    public int MaxCount = 500;
    public int PanelDepth = 1;

    /// <summary>Where the panels begin in the order of drawing; they follow the other panels where it is not above 0.</summary>
    public int StartingRenderQueue = -1;

    /// <summary>The panels write normals, for shaders that scale the widgets.</summary>
    public bool CustomScale;

    readonly List<WidgetPanel> _listPanel = [];

    /// <summary>Where a sign of the root hangs; null as long as the scripts have set up no such root.</summary>
    internal static Transform? PlaceIn(Component? root) => root.IsAlive() && root is UI3DPanelMgr panels ? panels.GetTransform() : null;

    public void Init(int inDepth, int inMaxCount, int inStartingRenderQueue, bool customScale)
    {
        (PanelDepth, MaxCount, StartingRenderQueue, CustomScale) = (inDepth, inMaxCount, inStartingRenderQueue, customScale);
        foreach (var panel in _listPanel)
            if (panel.IsAlive()) SetUp(panel);
    }

    public Transform GetTransform()
    {
        foreach (var panel in _listPanel)
            if (panel.IsAlive() && panel.Transform.ChildCount < MaxCount) return panel.Transform;
        return AddPanel();
    }

    [NotExposed]
    public Transform AddPanel()
    {
        var made = new GameObject(_listPanel.Count.ToString()) { Layer = Object.Layer };
        made.Transform.SetParent(Transform, keepWorld: false);
        var panel = made.Add<WidgetPanel>(SetUp);
        panel.MatBatchImageLabel?.SetFloat(depthTest, Always);
        _listPanel.Add(panel);
        return made.Transform;
    }

    void SetUp(WidgetPanel panel)
    {
        panel.depth = PanelDepth;
        panel.fixedQueue = StartingRenderQueue > 0 ? StartingRenderQueue : -1;
        panel.writesNormals = CustomScale;
    }
}

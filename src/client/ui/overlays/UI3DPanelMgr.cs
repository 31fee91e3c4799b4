namespace Trelm.UI;

/// <summary>
/// The parent of the signs in the 3D world. A new sign goes into the first panel with room, and a new panel is created when all are full.
/// </summary>
[Exposed]
public sealed class UI3DPanelMgr : Component
{
    /// <summary>Value that lets the shader's depth test always pass, so that no figure hides a sign.</summary>
    const float Always = 8f;

    static readonly ShaderProperty depthTest = "_ZTest";

    /// <summary>Number of signs that one panel holds.</summary>
    public int MaxCount = 500;

    /// <summary>Depth of the panels. A panel is drawn in front of those with a lower depth.</summary>
    public int PanelDepth = 1;

    /// <summary>
    /// First render queue of the panels. When not above 0, the panels are drawn in their normal order, after all panels of a lower depth.
    /// </summary>
    public int StartingRenderQueue = -1;

    /// <summary>
    /// True for shaders that scale widgets around a common centre. The panels then give them the vector from this centre to each vertex, in
    /// place of the vertex normal.
    /// </summary>
    public bool CustomScale;

    /// <summary>The panels that hold the signs.</summary>
    readonly List<WidgetPanel> _listPanel = [];

    /// <summary>
    /// Returns the parent for a new sign, or null when the scripts have not set up a <see cref="UI3DPanelMgr"/> as its root.
    /// </summary>
    internal static Transform? FindParentForSign(Component? root) =>
        root.IsAlive() && root is UI3DPanelMgr panels ? panels.GetTransform() : null;

    /// <summary>Changes the settings of all panels, including the existing ones.</summary>
    /// <param name="inDepth">New value of <see cref="PanelDepth"/>.</param>
    /// <param name="inMaxCount">Number of signs that one panel holds.</param>
    /// <param name="inStartingRenderQueue">New value of <see cref="StartingRenderQueue"/>.</param>
    /// <param name="customScale">New value of <see cref="CustomScale"/>, which is true for shaders that scale the widgets.</param>
    public void Init(int inDepth, int inMaxCount, int inStartingRenderQueue, bool customScale)
    {
        PanelDepth = inDepth;
        MaxCount = inMaxCount;
        StartingRenderQueue = inStartingRenderQueue;
        CustomScale = customScale;
        foreach (var panel in _listPanel)
            if (panel.IsAlive()) SetUp(panel);
    }

    /// <summary>Returns a panel with room for another sign, and creates one if all are full.</summary>
    public Transform GetTransform()
    {
        foreach (var panel in _listPanel)
            if (panel.IsAlive() && panel.Transform.ChildCount < MaxCount) return panel.Transform;
        return AddPanel();
    }

    /// <summary>Creates another panel. Its object is named by its number.</summary>
    [NotExposed]
    public Transform AddPanel()
    {
        var panelObject = new GameObject(_listPanel.Count.ToString()) { Layer = Object.Layer };
        panelObject.Transform.SetParent(Transform, keepWorld: false);
        var panel = panelObject.Add<WidgetPanel>(SetUp);
        // No figure or building may hide a sign, so let the depth test always pass.
        panel.MatBatchImageLabel?.SetFloat(depthTest, Always);
        _listPanel.Add(panel);
        return panelObject.Transform;
    }

    /// <summary>Applies the settings of this component to a panel.</summary>
    void SetUp(WidgetPanel panel)
    {
        panel.depth = PanelDepth;
        panel.fixedQueue = StartingRenderQueue > 0 ? StartingRenderQueue : -1;
        panel.writesNormals = CustomScale;
    }
}

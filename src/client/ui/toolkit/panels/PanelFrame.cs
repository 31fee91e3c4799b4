namespace Trelm.UI;

/// <summary>
/// Updates all panels once per frame: sorts them, updates their widgets and batches, and assigns the render queues, which determine the
/// drawing order.
/// </summary>
static class PanelFrame
{
    /// <summary>Render queue of the first batch, for panels without a fixed queue.</summary>
    const int FirstQueue = 3000;

    /// <summary>Orders panels by their depth, and those of equal depth by their age.</summary>
    static readonly Comparison<WidgetPanel?> byDepth =
        static (a, b) => a!.depth != b!.depth ? a.depth.CompareTo(b.depth) : a.Id.CompareTo(b.Id);

    static bool needsSorting;

    static PanelFrame()
    {
        GameLoop.Add(FramePhase.Panels, Update);
        Graphics.AddSource(new Source());
    }

    public static void Add(WidgetPanel panel)
    {
        WidgetPanel.list.Add(panel);
        RequestSorting();
    }

    public static void RequestSorting() => needsSorting = true;

    /// <summary>
    /// Places the anchored rectangles, updates the widgets and batches of all panels, and gives the batches their drawing order. Runs once
    /// per frame, after all components have been updated and before the cameras draw.
    /// </summary>
    static void Update()
    {
        UIScreen.Refresh();
        Anchors.Update();
        var panels = WidgetPanel.list;
        if (needsSorting) panels.Sort(byDepth);
        needsSorting = false;
        // Each batch gets its own render queue. Panels without a fixed queue continue after the last batch of the panel behind them.
        var queue = FirstQueue;
        for (var i = 0; i < panels.Count; i++)
        {
            var panel = panels[i]!;
            panel.content.Update();
            if (panel.fixedQueue >= 0) panel.content.Prepare(panel.fixedQueue);
            else queue += panel.content.Prepare(queue);
        }
        for (var i = 0; i < panels.Count; i++) panels[i]!.content.NotifyIfRebuilt();
    }

    /// <summary>Adds the batches of all panels to the draw list of each camera.</summary>
    sealed class Source : IRenderSource
    {
        /// <summary>Adds the batches of the panels that this camera shows.</summary>
        public void Collect(Camera camera, DrawList draws)
        {
            var panels = WidgetPanel.list;
            for (var i = 0; i < panels.Count; i++)
            {
                var panel = panels[i]!;
                var layerMask = 1 << panel.Object.Layer;
                if ((camera.CullingMask & layerMask) == 0) continue;
                foreach (var batch in panel.content.Batches) batch.Collect(draws, order: i);
            }
        }
    }
}

namespace Trelm.UI;

/// <summary>What happens to all panels once a frame: they are sorted, brought up to date and given their render queues.</summary>
static class PanelFrame
{
    /// <summary>Where panels without a queue of their own begin.</summary>
    const int FirstQueue = 3000;

    static readonly Comparison<WidgetPanel?> byDepth = static (a, b) => a!.depth != b!.depth ? a.depth.CompareTo(b.depth) : a.Id.CompareTo(b.Id);
    static bool unsorted;

    static PanelFrame()
    {
        GameLoop.Add(FramePhase.Panels, Update);
        Graphics.AddSource(new Source());
    }

    public static void Add(WidgetPanel panel)
    {
        WidgetPanel.list.Add(panel);
        SortAgain();
    }

    public static void SortAgain() => unsorted = true;

    static void Update()
    {
        UIScreen.Refresh();
        Anchors.Update();
        var panels = WidgetPanel.list;
        if (unsorted) panels.Sort(byDepth);
        unsorted = false;
        var queue = FirstQueue;
        for (var i = 0; i < panels.Count; i++)
        {
            if (panels[i] is not { } panel) continue;
            panel.content.Update();
            if (panel.fixedQueue >= 0) panel.content.Prepare(panel.fixedQueue);
            else queue += panel.content.Prepare(queue);
        }
        for (var i = 0; i < panels.Count; i++) panels[i]?.content.TellRebuilt();
    }

    /// <summary>Brings the batches of all panels into the pictures.</summary>
    sealed class Source : IRenderSource
    {
        public void Collect(Camera camera, DrawList draws)
        {
            var panels = WidgetPanel.list;
            for (var i = 0; i < panels.Count; i++)
            {
                if (panels[i] is not { } panel || (camera.CullingMask & 1 << panel.Object.Layer) == 0) continue;
                foreach (var batch in panel.content.Batches) batch.Collect(draws, i);
            }
        }
    }
}

namespace Trelm.UI;

/// <summary>Holds the widgets of a panel in drawing order, and groups neighbouring widgets into batches.</summary>
sealed class PanelContent(WidgetPanel panel)
{
    static readonly Comparison<Widget?> byOrder = static (a, b) => Compare(a!, b!);

    public readonly UIWidgetList Widgets = new();
    public readonly List<WidgetBatch> Batches = [];

    bool needsSorting, needsNewBatches;

    /// <summary>True when the batches or their render queues have changed, and the widgets have not been notified yet.</summary>
    bool hasNewQueues;

    /// <summary>Matrix from world space to the panel's space. It is read once per frame, when the update begins.</summary>
    public Matrix WorldToPanel { get; private set; } = Matrix.Identity;

    /// <summary>Requests sorting, because the depth of a widget has changed.</summary>
    public void RequestSorting() => needsSorting = true;

    /// <summary>Requests new batches, because a widget has changed and may no longer fit its batch.</summary>
    public void RequestNewBatches() => needsNewBatches = true;

    public void Add(Widget widget)
    {
        widget.panel = panel;
        Widgets.Add(widget);
        needsSorting = true;
        needsNewBatches = true;
    }

    public void Remove(Widget widget)
    {
        Widgets.Remove(widget);
        widget.panel = null;
        widget.batch = null;
        needsNewBatches = true;
    }

    /// <summary>Releases the batches, and moves the widgets to the next panel above if there is one.</summary>
    public void Release()
    {
        EndBatches();
        while (Widgets.Pop() is { } widget)
        {
            widget.panel = null;
            widget.batch = null;
            widget.JoinPanel();
        }
    }

    /// <summary>Updates all widgets, fills the quads of those that have changed, and writes the affected batches again.</summary>
    public void Update()
    {
        WorldToPanel = panel.Transform.WorldToLocal;
        // An update can add and remove widgets, so both loops read the number of widgets in every step.
        for (var i = 0; i < Widgets.Count; i++) Widgets[i]!.RunUpdate();
        for (var i = 0; i < Widgets.Count; i++)
        {
            var widget = Widgets[i]!;
            if (!widget.UpdateQuads(panel)) continue;
            // If the widget is in a batch and still has quads, copying its new vertices is enough.
            var batch = widget.batch;
            if (batch is not null && widget.geometry.hasVertices)
            {
                batch.isDirty = true;
                continue;
            }
            // A widget that has appeared needs a batch, and one that has disappeared has to leave its batch.
            var isInBatch = batch is not null;
            if (isInBatch != IsDrawn(widget)) needsNewBatches = true;
        }
        if (needsSorting) Sort();
        if (needsNewBatches) BuildBatches();
        foreach (var batch in Batches)
            if (batch.isDirty) batch.Write();
    }

    /// <summary>
    /// Gives each batch its own render queue, beginning with the first one, and prepares the materials. Returns the number of batches.
    /// </summary>
    public int Prepare(int firstQueue)
    {
        // The queues change when the panels behind this one get more or fewer batches.
        // Widgets that pass their queue on to other renderers have to be notified then.
        if (Batches.Count > 0 && Batches[0].renderQueue != firstQueue) hasNewQueues = true;
        for (var i = 0; i < Batches.Count; i++)
        {
            Batches[i].renderQueue = firstQueue + i;
            Batches[i].Prepare();
        }
        return Batches.Count;
    }

    /// <summary>Notifies the widgets if the batches or their render queues have changed.</summary>
    public void NotifyIfRebuilt()
    {
        if (!hasNewQueues) return;
        hasNewQueues = false;
        for (var i = 0; i < Widgets.Count; i++) Widgets[i]!.OnPanelRebuild();
    }

    /// <summary>Returns true if the widget needs a batch.</summary>
    static bool IsDrawn(Widget widget) => widget.geometry.hasVertices || widget.IsOnlySortRenderQueue;

    /// <summary>Sorts the widgets into drawing order. Only if the order was wrong, the batches have to be built again.</summary>
    void Sort()
    {
        needsSorting = false;
        for (var i = 1; i < Widgets.Count; i++)
        {
            if (Compare(Widgets[i - 1]!, Widgets[i]!) <= 0) continue;
            Widgets.Sort(byOrder);
            needsNewBatches = true;
            return;
        }
    }

    /// <summary>Compares the drawing order of two widgets. The result is negative if the first one lies behind the second one.</summary>
    static int Compare(Widget a, Widget b)
    {
        if (a.depth != b.depth) return a.depth.CompareTo(b.depth);
        // At equal depth, children are drawn in front of their parents.
        // Widgets on the same level are grouped by material and texture, so that they can share a batch.
        if (a.treeLevel != b.treeLevel) return a.treeLevel.CompareTo(b.treeLevel);
        var byMaterial = IdOf(a.material).CompareTo(IdOf(b.material));
        if (byMaterial != 0) return byMaterial;
        var byTexture = IdOf(a.mainTexture).CompareTo(IdOf(b.mainTexture));
        return byTexture != 0 ? byTexture : a.Id.CompareTo(b.Id);

        static int IdOf(EngineObject? target) => target is null ? 0 : target.Id;
    }

    /// <summary>
    /// Divides the widgets into new batches. It goes through them in drawing order, and begins a new batch whenever the next widget cannot
    /// share the material, texture and shader of the current one.
    /// </summary>
    void BuildBatches()
    {
        needsNewBatches = false;
        hasNewQueues = true;
        EndBatches();
        WidgetBatch? current = null;
        for (var i = 0; i < Widgets.Count; i++)
        {
            var widget = Widgets[i]!;
            if (!IsDrawn(widget)) continue;
            var texture = widget.mainTexture;
            var material = widget.material;
            var shader = widget.shader;
            if (current is null || !current.CanAdd(widget, material, texture, shader))
            {
                current = WidgetBatch.Begin(panel, widget, material, shader);
                Batches.Add(current);
            }
            current.Add(widget, texture);
        }
    }

    void EndBatches()
    {
        foreach (var batch in Batches) batch.End();
        Batches.Clear();
    }
}

namespace Trelm.UI;

/// <summary>Holds the widgets of a panel in drawing order, and groups neighbouring widgets into batches.</summary>
sealed class PanelContent(WidgetPanel panel)
{
    static readonly Comparison<Widget?> byOrder = static (a, b) => Compare(a!, b!);

    public readonly UIWidgetList Widgets = new();
    public readonly List<WidgetBatch> Batches = [];

    bool unsorted, outdated, rebuilt;

    /// <summary>Matrix from world space to the panel's space. It is read once per frame, when the update begins.</summary>
    public Matrix WorldToPanel { get; private set; } = Matrix.Identity;

    /// <summary>Requests sorting, because the depth of a widget has changed.</summary>
    public void SortAgain() => unsorted = true;

    /// <summary>Requests new batches, because a widget has changed and may no longer fit its batch.</summary>
    public void BuildAgain() => outdated = true;

    public void Add(Widget widget)
    {
        widget.panel = panel;
        Widgets.Add(widget);
        unsorted = outdated = true;
    }

    public void Remove(Widget widget)
    {
        Widgets.Remove(widget);
        widget.panel = null;
        widget.batch = null;
        outdated = true;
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
        // An update can add and remove widgets, so read the number of widgets anew in every step.
        for (var i = 0; i < Widgets.Count; i++) Widgets[i]!.RunUpdate();
        for (var i = 0; i < Widgets.Count; i++)
        {
            var widget = Widgets[i]!;
            if (!widget.UpdateQuads(panel)) continue;
            if (widget.batch is { } batch && widget.geometry.hasVertices) batch.isDirty = true;
            else outdated |= widget.batch is not null != IsDrawn(widget);
        }
        if (unsorted) Sort();
        if (outdated) BuildBatches();
        foreach (var batch in Batches)
            if (batch.isDirty) batch.Write();
    }

    /// <summary>
    /// Assigns the render queues, one for each batch, and prepares the materials. Returns the number of queues that were assigned.
    /// </summary>
    public int Prepare(int firstQueue)
    {
        // The queues also move when the panels behind this one get more or fewer batches.
        // Widgets that pass their queue on to other renderers have to be told.
        rebuilt |= Batches.Count > 0 && Batches[0].renderQueue != firstQueue;
        for (var i = 0; i < Batches.Count; i++)
        {
            Batches[i].renderQueue = firstQueue + i;
            Batches[i].Prepare();
        }
        return Batches.Count;
    }

    /// <summary>Notifies the widgets if the batches or their render queues have changed.</summary>
    public void TellRebuilt()
    {
        if (!rebuilt) return;
        rebuilt = false;
        for (var i = 0; i < Widgets.Count; i++) Widgets[i]!.OnPanelRebuild();
    }

    static bool IsDrawn(Widget widget) => widget.geometry.hasVertices || widget.IsOnlySortRenderQueue;

    void Sort()
    {
        unsorted = false;
        for (var i = 1; i < Widgets.Count; i++)
        {
            if (Compare(Widgets[i - 1]!, Widgets[i]!) <= 0) continue;
            Widgets.Sort(byOrder);
            outdated = true;
            return;
        }
    }

    static int Compare(Widget a, Widget b)
    {
        if (a.depth != b.depth) return a.depth.CompareTo(b.depth);
        // At equal depth, children are drawn in front of their parents.
        // Widgets on the same level are grouped by material and texture, so that they can share a batch.
        if (a.treeLevel != b.treeLevel) return a.treeLevel.CompareTo(b.treeLevel);
        var material = Id(a.material).CompareTo(Id(b.material));
        if (material != 0) return material;
        var texture = Id(a.mainTexture).CompareTo(Id(b.mainTexture));
        return texture != 0 ? texture : a.Id.CompareTo(b.Id);

        static int Id(EngineObject? target) => target is null ? 0 : target.Id;
    }

    void BuildBatches()
    {
        outdated = false;
        rebuilt = true;
        EndBatches();
        WidgetBatch? current = null;
        for (var i = 0; i < Widgets.Count; i++)
        {
            var widget = Widgets[i]!;
            if (!IsDrawn(widget)) continue;
            var texture = widget.mainTexture;
            var material = widget.material;
            var shader = widget.shader;
            if (current is null || !current.Takes(widget, material, texture, shader))
            {
                current = WidgetBatch.Begin(panel, widget, material, shader);
                Batches.Add(current);
            }
            current.Take(widget, texture);
        }
    }

    void EndBatches()
    {
        foreach (var batch in Batches) batch.End();
        Batches.Clear();
    }
}

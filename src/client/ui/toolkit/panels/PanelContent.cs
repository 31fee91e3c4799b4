namespace Trelm.UI;

/// <summary>The widgets of a panel in their order, and the batches that neighbours make together.</summary>
sealed class PanelContent(WidgetPanel panel)
{
    static readonly Comparison<Widget?> byOrder = static (a, b) => Compare(a!, b!);

    public readonly UIWidgetList Widgets = new();
    public readonly List<WidgetBatch> Batches = [];

    bool unsorted, outdated, rebuilt;

    /// <summary>From the world into the panel's space, as it was when the frame's update began.</summary>
    public Matrix WorldToPanel { get; private set; } = Matrix.Identity;

    /// <summary>A widget has another depth.</summary>
    public void SortAgain() => unsorted = true;

    /// <summary>A widget no longer fits its batch.</summary>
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

    /// <summary>Ends the batches; the widgets find themselves another panel, if there is one.</summary>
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

    /// <summary>Refills what changed and writes the batches that it touches.</summary>
    public void Update()
    {
        WorldToPanel = panel.Transform.WorldToLocal;
        // an update may take widgets out of the list or add some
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

    /// <summary>Gives the batches their render queues and materials; tells how many queues they take.</summary>
    public int Prepare(int firstQueue)
    {
        // whoever draws by these queues hears when other panels move them
        rebuilt |= Batches.Count > 0 && Batches[0].renderQueue != firstQueue;
        for (var i = 0; i < Batches.Count; i++)
        {
            Batches[i].renderQueue = firstQueue + i;
            Batches[i].Prepare();
        }
        return Batches.Count;
    }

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
        // at equal depth what lies deeper in the tree covers its parents; unrelated ones gather by what they share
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

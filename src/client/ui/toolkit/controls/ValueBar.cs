namespace Trelm.UI;

/// <summary>Shows a value from 0 to 1 by filling a widget and moving a thumb.</summary>
public class ValueBar : Component, IUIEventFuncRef
{
    public enum FillDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom }

    [Serialised("value")] float mValue = 1f;

    /// <summary>Positions that the value can take; 0 allows all.</summary>
    public int stepCount;
    public FillDirection fillDirection;

    /// <summary>Cut to the value: a filled sprite by its amount, any other widget by its drawn region.</summary>
    public Widget? fillWidget;
    public Transform? thumb;
    public EventList onChange = new();

    /// <summary>Called last, with the value before it was rounded to steps.</summary>
    [Exposed, NonSerialized] public Action<float>? onValueChange;

    bool stepsDirty;

    [Exposed] public List<EventFuncId>? EventFuncIds { get; set; }
    [Exposed] public Action<int>? DisposeFunc { get; set; }

    protected bool isHorizontal => fillDirection is FillDirection.LeftToRight or FillDirection.RightToLeft;
    protected bool isInverted => fillDirection is FillDirection.RightToLeft or FillDirection.TopToBottom;

    /// <summary>Rounded to the steps, if there are any.</summary>
    [Exposed]
    public float value
    {
        get => stepCount > 1 ? MathF.Round(mValue * (stepCount - 1)) / (stepCount - 1) : mValue;
        set
        {
            value = Maths.Clamp01(value);
            if (value == mValue) return;
            var shown = this.value;
            mValue = value;
            if (this.value == shown && !stepsDirty) return;
            stepsDirty = false;
            ShowValue();
            onChange.Invoke();
            if (IsLive) onValueChange?.Invoke(value);
        }
    }

    /// <summary>The next change of the value counts even when it rounds to the same step.</summary>
    [Exposed]
    public void SetNumOfStep(int steps)
    {
        stepCount = steps;
        stepsDirty = true;
    }

    /// <summary>Draws the value.</summary>
    public void ShowValue()
    {
        if (!fillWidget.IsAlive()) return;
        var shown = value;
        if (fillWidget is Picture { type: PictureFill.Filled } sprite)
        {
            sprite.fillDirection = isHorizontal ? FillShape.Horizontal : FillShape.Vertical;
            sprite.invert = isInverted;
            sprite.fillAmount = shown;
        }
        else
        {
            var (low, high) = isInverted ? (1f - shown, 1f) : (0f, shown);
            fillWidget.drawnPart = isHorizontal ? new(low, 0f, high, 1f) : new(0f, low, 1f, high);
            // the borders of a sliced sprite would be left of it
            fillWidget.Enabled = shown > 0f;
        }
        PlaceThumb();
    }

    protected override void OnStarted() => ShowValue();

    /// <summary>Anchors place and stretch the bar after its start, and again in another window.</summary>
    protected override void OnLateFrame() => PlaceThumb();

    protected override void OnDestroyed() => this.DisposeAllEventFuncRef();

    void PlaceThumb()
    {
        if (thumb == null || !fillWidget.IsAlive()) return;
        // an empty one is switched off, and follows nothing by itself
        if (!fillWidget.Enabled) fillWidget.UpdateAnchors();
        var area = fillWidget.localRect;
        var along = isInverted ? 1f - value : value;
        thumb!.Position = fillWidget.Transform.ToWorldPoint(isHorizontal
            ? new(area.X + area.Width * along, area.Center.Y, 0f)
            : new(area.Center.X, area.Y + area.Height * along, 0f));
    }
}

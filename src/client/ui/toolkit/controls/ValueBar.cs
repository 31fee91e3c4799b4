namespace Trelm.UI;

/// <summary>Shows a value from 0 to 1 by filling a widget and moving a thumb.</summary>
public class ValueBar : Component, IUIEventFuncRef
{
    public enum FillDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom }

    [Serialised("value")] float mValue = 1f;

    /// <summary>Number of values that the bar can show, from 0 to 1 at equal distances. 0 allows any value.</summary>
    public int stepCount;
    public FillDirection fillDirection;

    /// <summary>
    /// The widget that is cut off at the current value.
    /// A picture of the type Filled is cut by its fill amount, any other widget by its drawn part.
    /// </summary>
    public Widget? fillWidget;

    /// <summary>Optional object that is placed at the end of the filled part.</summary>
    public Transform? thumb;
    public EventList onChange = new();

    /// <summary>Called after all other listeners, with the value before it was rounded to a step.</summary>
    [Exposed, NonSerialized] public Action<float>? onValueChange;

    /// <summary>True when the number of steps has changed, and the value has not been reported since.</summary>
    bool stepsDirty;

    [Exposed] public List<EventFuncId>? EventFuncIds { get; set; }
    [Exposed] public Action<int>? DisposeFunc { get; set; }

    protected bool isHorizontal => fillDirection is FillDirection.LeftToRight or FillDirection.RightToLeft;
    protected bool isInverted => fillDirection is FillDirection.RightToLeft or FillDirection.TopToBottom;

    /// <summary>The current value, from 0 to 1. If the bar has steps, it is rounded to the nearest one.</summary>
    [Exposed]
    public float value
    {
        get
        {
            var hasSteps = stepCount > 1;
            if (!hasSteps) return mValue;
            var lastStep = stepCount - 1;
            return MathF.Round(mValue * lastStep) / lastStep;
        }
        set
        {
            value = Maths.Clamp01(value);
            if (value == mValue) return;
            // Compare the rounded values: a change within the same step is not reported.
            var valueBefore = this.value;
            mValue = value;
            if (this.value == valueBefore && !stepsDirty) return;
            stepsDirty = false;
            ShowValue();
            onChange.Invoke();
            if (IsLive) onValueChange?.Invoke(value);
        }
    }

    /// <summary>Sets the number of steps. The next change of the value is reported even if it rounds to the same step as before.</summary>
    [Exposed]
    public void SetNumOfStep(int steps)
    {
        stepCount = steps;
        stepsDirty = true;
    }

    /// <summary>Shows the current value with the fill widget and the thumb.</summary>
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
            var start = isInverted ? 1f - shown : 0f;
            var end = isInverted ? 1f : shown;
            fillWidget.drawnPart = isHorizontal ? new(start, 0f, end, 1f) : new(0f, start, 1f, end);
            // Disable the widget at 0. Otherwise the borders of a nine-slice picture, which keep their size, would stay visible.
            fillWidget.Enabled = shown > 0f;
        }
        PlaceThumb();
    }

    protected override void OnStarted() => ShowValue();

    /// <summary>Moves the thumb in every frame, because anchors can move or resize the bar at any time.</summary>
    protected override void OnLateFrame() => PlaceThumb();

    protected override void OnRelease() => this.DisposeAllEventFuncRef();

    /// <summary>Moves the thumb to the end of the filled part.</summary>
    void PlaceThumb()
    {
        if (thumb == null || !fillWidget.IsAlive()) return;
        // At the value 0 the fill widget is disabled, and its anchors are not updated automatically.
        if (!fillWidget.Enabled) fillWidget.UpdateAnchors();
        // The fill widget is as large as the full bar at any value, because only the drawn part of it changes.
        var area = fillWidget.localRect;
        var position = isInverted ? 1f - value : value;
        thumb!.Position = fillWidget.Transform.ToWorldPoint(isHorizontal
            ? new(area.X + area.Width * position, area.Center.Y, 0f)
            : new(area.Center.X, area.Y + area.Height * position, 0f));
    }
}

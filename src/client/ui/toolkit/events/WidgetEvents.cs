namespace Trelm.UI;

/// <summary>
/// Finds the topmost widget under each finger or the mouse, and sends input events to it: it calls methods such as OnClick, by their names,
/// on all components of the widget's object. Keys go to the object with the focus. This component belongs on a UI camera.
/// </summary>
public sealed class WidgetEvents : Component
{
    /// <summary>Distance that a finger must move until it drags instead of clicking, in pixels of the reference screen.</summary>
    const float DragThreshold = 16f;

    /// <summary>Maximum time between the two clicks of a double click, in seconds.</summary>
    const float DoubleClickTime = 0.35f;

    /// <summary>
    /// Seconds that a player needs to react to what a click has changed on the screen. If a touch hits another object sooner, it was meant
    /// as the second half of a double click, and is ignored.
    /// </summary>
    const float ReactionTime = 0.25f;

    /// <summary>Seconds that the mouse has to rest on an object until its tooltip appears.</summary>
    const float TooltipDelay = 1f;

    /// <summary>The enabled components, sorted so that the camera with the topmost UI comes first.</summary>
    static readonly List<WidgetEvents> enabledComponents = [];

    /// <summary>The state of each finger by its id.</summary>
    static readonly Dictionary<int, WidgetTouch> touches = [];
    static readonly List<RayHit> hits = [];
    static readonly WidgetTouch mouse = new();

    /// <summary>The object under the mouse.</summary>
    static GameObject? hovered;

    /// <summary>The object that was clicked last, or null if this click completed a double click.</summary>
    static GameObject? lastClicked;
    static float lastClickTime = float.NegativeInfinity;

    /// <summary>Position of the last click, in pixels of the screen.</summary>
    static Vector2 lastClickPlace;

    /// <summary>Time at which the mouse reached the hovered object, or of the last press. The delay of the tooltip starts here.</summary>
    static float hoveredSince;
    static bool isTooltipShown;

    Camera? foundCamera;

    /// <summary>Layers that can be touched. Layers that the camera does not show are always left out.</summary>
    public int touchableLayers = Layers.All;

    /// <summary>Registers two callbacks: one processes the input of each frame, the other resets the state when a run ends.</summary>
    static WidgetEvents()
    {
        GameLoop.Add(FramePhase.WidgetEvents, Process);
        App.RunEnded += static () =>
        {
            touches.Clear();
            hovered = null;
            lastClicked = null;
            focusedObject = null;
            isTooltipShown = false;
        };
    }

    /// <summary>The drag threshold in pixels of the actual screen. The reference screen has 1080 × 1920 pixels.</summary>
    static float DragDistance => DragThreshold * MathF.Min(Screen.Width / 1080f, Screen.Height / 1920f);

    /// <summary>The camera of the topmost UI, or null if there is none.</summary>
    public static Camera? mainCamera => enabledComponents.Count > 0 ? enabledComponents[0].cachedCamera : null;

    /// <summary>The touch whose events are being sent, or null if none are.</summary>
    public static WidgetTouch? activeTouch { get; private set; }

    /// <summary>
    /// The object that receives keyboard events. It is the object that was touched last, unless other code has set another one.
    /// </summary>
    public static GameObject? focusedObject
    {
        get => field.IsAlive() ? field : null;
        set
        {
            var before = focusedObject;
            if (ReferenceEquals(before, value)) return;
            field = value;
            // PointerMoment has no value for losing the focus, so the previous object is only notified by method name.
            if (before.IsAlive()) MethodCalls.Notify(before, "OnSelect", false);
            Notify(value, PointerMoment.Select, "OnSelect", true);
        }
    }

    Camera? cachedCamera => foundCamera ??= Get<Camera>();

    /// <summary>Returns the topmost touchable object of the UI at a point of the screen, or null if there is none.</summary>
    public static GameObject? Raycast(Vector2 screenPoint)
    {
        // The cameras are sorted from the topmost to the lowest UI, so the first camera with a hit decides.
        foreach (var source in enabledComponents)
        {
            if (source.cachedCamera is not { IsLive: true } camera || !camera.Area.Contains(screenPoint)) continue;
            hits.Clear();
            var layers = camera.CullingMask & source.touchableLayers;
            Physics.RaycastAll(camera.ScreenToRay(screenPoint), hits, camera.Far - camera.Near, layers);
            GameObject? topmost = null;
            // Begin with the order of an invisible object, so that such objects are never found.
            (int Panel, int Widget, float Nearness) best = (int.MinValue, 0, 0f);
            foreach (var hit in hits)
            {
                var order = OrderOf(hit);
                if (order.CompareTo(best) <= 0) continue;
                best = order;
                topmost = hit.Object;
            }
            if (topmost is not null) return topmost;
        }
        return null;
    }

    /// <summary>
    /// Projects a point of the screen onto the plane of a transform. The result is in the transform's space. Returns false if there is no
    /// UI camera, or if the line of sight through the point does not meet the plane.
    /// </summary>
    internal static bool TryGetPoint(Transform surface, Vector2 screenPoint, out Vector3 point)
    {
        point = default;
        if (mainCamera is not { } camera) return false;
        var ray = camera.ScreenToRay(screenPoint);
        if (!Plane.Through(surface.Position, surface.Forward).Intersects(ray, out var distance)) return false;
        point = surface.ToLocalPoint(ray.At(distance));
        return true;
    }

    protected override void OnEnabled()
    {
        enabledComponents.Add(this);
        enabledComponents.Sort(static (a, b) => (b.cachedCamera?.Depth ?? 0f).CompareTo(a.cachedCamera?.Depth ?? 0f));
    }

    protected override void OnDisabled() => enabledComponents.Remove(this);

    /// <summary>
    /// Returns the drawing order of a hit object: the topmost object has the greatest value.
    /// A hit outside the region of a clipping panel gets the lowest value, because the object is invisible there.
    /// </summary>
    static (int Panel, int Widget, float Nearness) OrderOf(in RayHit hit)
    {
        var widget = hit.Object.Get<Widget>() ?? hit.Object.GetBelow<Widget>();
        // An object without a visible widget can be touched, too, but lies behind all widgets.
        if (widget?.panel is not { } panel) return (-1, -1, -hit.Distance);
        for (AnchoredRect? above = panel; above is not null; above = above.parent)
        {
            if (above is not WidgetPanel { clipsContent: true } clip) continue;
            var point = clip.Transform.ToLocalPoint(hit.Point);
            if (!clip.localRect.Contains(new(point.X, point.Y))) return (int.MinValue, 0, 0f);
        }
        return (panel.idxInPanelList, widget.idxInWidgetList, -hit.Distance);
    }

    /// <summary>
    /// Sends the events of this frame: first those of all touches, then those of the mouse, and then the pressed keys. Without a UI camera
    /// that has this component enabled, no events are sent.
    /// </summary>
    static void Process()
    {
        if (enabledComponents.Count == 0) return;
        for (var i = 0; i < Input.TouchCount; i++)
        {
            var finger = Input.GetTouch(i);
            if (!touches.TryGetValue(finger.Id, out var touch)) touches[finger.Id] = touch = new();
            activeTouch = touch;
            touch.pos = finger.Position;
            touch.delta = finger.Delta;
            touch.current = Raycast(finger.Position);
            if (finger.Phase == TouchPhase.Began && IsDoubleClickOnNewObject(touch))
            {
                // The first click has opened or closed a panel, and the player did not mean to touch what is here now. Remove the touch
                // from the input, so that the map does not react to it either. The next finger then has the same index.
                Input.Consume(finger);
                i--;
                continue;
            }
            if (finger.Phase == TouchPhase.Began) Press(touch);
            // A finger can still have moved in the frame in which it leaves the screen.
            if (finger.Phase is TouchPhase.Moved or TouchPhase.Ended) Move(touch);
            if (finger.Phase is TouchPhase.Ended or TouchPhase.Canceled) Release(touch, canceled: finger.Phase == TouchPhase.Canceled);
        }
        // A mouse with its button down counts as a touch, so the mouse only hovers while there is none.
        if (Input.TouchCount == 0) Hover();
        // Components that implement IPointerTarget are told in every frame that they still have the focus.
        if (focusedObject is { } selected) NotifyTargets(selected, PointerMoment.StaySelected);
        ProcessKeys();
        activeTouch = null;
    }

    /// <summary>
    /// Reports an event to an object that still exists. If components of the object implement <see cref="IPointerTarget"/>, they are
    /// notified. Otherwise, the method with the given name is called on all components.
    /// </summary>
    static void Notify(GameObject? target, PointerMoment moment, string method, bool argument)
    {
        if (target.IsAlive() && !NotifyTargets(target, moment)) MethodCalls.Notify(target, method, argument);
    }

    /// <summary>
    /// Notifies the components that implement <see cref="IPointerTarget"/>, and returns true if there are any. The caller then does not
    /// notify the object by method name as well, because a button would react twice.
    /// </summary>
    static bool NotifyTargets(GameObject target, PointerMoment moment) =>
        IPointerTarget.Notify(target, moment, activeTouch?.pos ?? mouse.pos);

    /// <summary>
    /// Returns true for the second touch of a double click if the first one has opened or closed a panel. Another object is at this
    /// position now, which the player did not want to touch, so the touch has to be ignored.
    /// </summary>
    static bool IsDoubleClickOnNewObject(WidgetTouch touch)
    {
        var hasOtherTarget = lastClicked is not null && !ReferenceEquals(touch.current, lastClicked);
        if (!hasOtherTarget) return false;
        // The touch can have begun at any time during the last frame. Use the start of that frame, so that the time between
        // both touches does not seem too long after a slow frame.
        var earliestTime = Clock.RealTime - Clock.UnscaledDelta;
        var isSoonEnough = earliestTime - lastClickTime < ReactionTime;
        var isAtSamePlace = Vector2.Distance(touch.pos, lastClickPlace) < DragDistance;
        return isSoonEnough && isAtSamePlace;
    }

    /// <summary>Begins a touch: the object under the finger gets the focus and the event OnPress.</summary>
    static void Press(WidgetTouch touch)
    {
        HideTooltip();
        touch.pressed = touch.current;
        touch.dragged = touch.current;
        touch.over = touch.current;
        touch.travel = Vector2.Zero;
        touch.isDrag = false;
        focusedObject = touch.current;
        Notify(touch.pressed, PointerMoment.Down, "OnPress", true);
    }

    /// <summary>
    /// Sends the drag events of a touch that has moved: OnDrag to the dragged object, and OnDragOut and OnDragOver to the objects that the
    /// finger has left and reached.
    /// </summary>
    static void Move(WidgetTouch touch)
    {
        if (touch.delta == Vector2.Zero) return;
        touch.travel += touch.delta;
        if (!touch.isDrag)
        {
            if (touch.travel.Length() < DragDistance) return;
            touch.isDrag = true;
            if (touch.dragged.IsAlive()) MethodCalls.Notify(touch.dragged, "OnDragStart");
            // The first OnDrag event includes the distance that the finger moved before the drag began.
            touch.delta = touch.travel;
        }
        if (touch.dragged.IsAlive()) MethodCalls.Notify(touch.dragged, "OnDrag", touch.delta);
        if (ReferenceEquals(touch.over, touch.current)) return;
        var leftObject = touch.over;
        touch.over = touch.current;
        if (leftObject.IsAlive() && touch.dragged.IsAlive()) MethodCalls.Notify(leftObject, "OnDragOut", touch.dragged);
        if (touch.over.IsAlive() && touch.dragged.IsAlive()) MethodCalls.Notify(touch.over, "OnDragOver", touch.dragged);
    }

    /// <summary>
    /// Ends a touch: a drag drops the dragged object, and a touch that did not move away from its object clicks the object.
    /// </summary>
    static void Release(WidgetTouch touch, bool canceled)
    {
        var pressed = touch.pressed;
        Notify(pressed, PointerMoment.Up, "OnPress", false);
        if (touch.isDrag)
        {
            var dragged = touch.dragged;
            if (dragged.IsAlive()) MethodCalls.Notify(dragged, "OnDragEnd");
            // touch.current is the object under the finger. It receives the dragged object.
            var isDrop = !canceled && touch.current != dragged;
            if (isDrop && dragged.IsAlive() && touch.current.IsAlive()) MethodCalls.Notify(touch.current, "OnDrop", dragged);
            // A touch is cancelled when the window loses the focus. In that case nothing is dropped. The object that has received the last
            // OnDragOver, touch.over, gets OnDragOut, so that it can remove its highlight.
            if (canceled && dragged.IsAlive() && touch.over.IsAlive()) MethodCalls.Notify(touch.over, "OnDragOut", dragged);
        }
        else if (!canceled && pressed.IsAlive())
        {
            var isStillThere = pressed.ActiveInHierarchy && pressed == touch.current;
            if (isStillThere) Click(pressed);
        }
        touch.pressed = null;
        touch.dragged = null;
        touch.over = null;
        touch.current = null;
    }

    /// <summary>Sends OnClick, and also OnDoubleClick if the same object was clicked shortly before.</summary>
    static void Click(GameObject target)
    {
        // OnClick is only called by its name if no component has received the click through the interface IPointerTarget.
        if (!NotifyTargets(target, PointerMoment.Click)) MethodCalls.Notify(target, "OnClick");
        var isSecond = ReferenceEquals(target, lastClicked) && Clock.RealTime - lastClickTime < DoubleClickTime;
        // Forget the clicked object after a double click, so that a third click does not complete another double click.
        lastClicked = isSecond ? null : target;
        lastClickTime = Clock.RealTime;
        // IsDoubleClickOnNewObject compares this position with that of the next touch.
        lastClickPlace = activeTouch!.pos;
        if (isSecond && target.IsAlive()) MethodCalls.Notify(target, "OnDoubleClick");
    }

    /// <summary>Sends the events of a mouse without a pressed button: OnHover, OnTooltip and OnScroll.</summary>
    static void Hover()
    {
        if (Input.Pointer is not { } point) return;
        activeTouch = mouse;
        mouse.delta = point - mouse.pos;
        mouse.pos = point;
        var target = Raycast(point);
        mouse.current = target;
        if (!ReferenceEquals(target, hovered))
        {
            HideTooltip();
            var leftObject = hovered;
            hovered = target;
            hoveredSince = Clock.RealTime;
            Notify(leftObject, PointerMoment.Exit, "OnHover", false);
            Notify(target, PointerMoment.Enter, "OnHover", true);
        }
        else if (!isTooltipShown && hovered.IsAlive() && Clock.RealTime - hoveredSince > TooltipDelay)
        {
            isTooltipShown = true;
            MethodCalls.Notify(hovered, "OnTooltip", true);
        }
        if (Input.ScrollWheel != 0f && target.IsAlive()) MethodCalls.Notify(target, "OnScroll", Input.ScrollWheel);
    }

    /// <summary>Hides the tooltip, and restarts the delay until it can appear again.</summary>
    static void HideTooltip()
    {
        hoveredSince = Clock.RealTime;
        if (!isTooltipShown) return;
        isTooltipShown = false;
        if (hovered.IsAlive()) MethodCalls.Notify(hovered, "OnTooltip", false);
    }

    /// <summary>Sends OnKey for each pressed key to the object with the focus, and OnSubmit for the return key.</summary>
    static void ProcessKeys()
    {
        for (var i = 0; i < Input.PressedKeys.Count; i++)
        {
            if (focusedObject is not { ActiveInHierarchy: true } target) return;
            var key = Input.PressedKeys[i];
            MethodCalls.Notify(target, "OnKey", key);
            if (key == Key.Return && target.IsAlive()) MethodCalls.Notify(target, "OnSubmit");
        }
    }
}

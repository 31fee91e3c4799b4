using Trelm.UI;

namespace Trelm.Shell;

/// <summary>Lets scripts change widgets and bind their events. Missing and destroyed objects are ignored.</summary>
[Exposed]
public static partial class LuaAssistantKivuUtil
{
    /// <summary>Sets the depth of the object's own panel, and renumbers the panels below it accordingly.</summary>
    public static void AdjustUIPanelDepth(GameObject? obj, int baseDepth)
    {
        if (baseDepth < 0 || !obj.IsAlive() || obj.Get<WidgetPanel>() is not { } panel) return;
        panel.depth = baseDepth;
        UiModuleMgr.Instance.AdjustUIPanelDepth(obj, baseDepth);
    }

    /// <summary>Sets how an image fills its area.</summary>
    /// <param name="type">A value of <see cref="PictureFill"/>.</param>
    public static void SetSpriteType(UIImage? sprite, int type)
    {
        if (sprite.IsAlive()) sprite.type = (PictureFill)type;
    }

    /// <summary>Moves and resizes a widget so that it keeps the distances to its anchors.</summary>
    /// <param name="inChildren">True to do this for all widgets below it as well.</param>
    public static void UpdateAnchors(AnchoredRect? rect, bool inChildren)
    {
        if (!rect.IsAlive()) return;
        rect.UpdateAnchors();
        if (inChildren) UpdateAnchors(rect.Object, inChildren: true);
    }

    /// <inheritdoc cref="UpdateAnchors(AnchoredRect?, bool)"/>
    public static void UpdateAnchors(GameObject? obj, bool inChildren)
    {
        if (!obj.IsAlive()) return;
        if (inChildren) AnchoredRect.UpdateAnchors(obj);
        else AnchoredRect.Of(obj.Transform)?.UpdateAnchors();
    }

    /// <summary>Arranges the children of an object's grid layout or, if it has none, of its table layout.</summary>
    public static void GridReposition(GameObject? obj)
    {
        if (!obj.IsAlive()) return;
        if (obj.Get<GridLayout>() is { } grid) grid.Reposition();
        else obj.Get<TableLayout>()?.Reposition();
    }

    /// <summary>
    /// Sets whether dragging an object scrolls the scroll view above it. An existing component is replaced, because it may belong to a
    /// previous scroll view.
    /// </summary>
    public static void EnableDragScrollView(bool enable, GameObject? obj)
    {
        if (!obj.IsAlive()) return;
        if (obj.Get<ScrollHandle>() is { } drag) EngineObject.DestroyNow(drag);
        if (enable) obj.Add<ScrollHandle>();
    }

    /// <summary>Sets the size of a widget. A negative width or height leaves the old value.</summary>
    public static void SetSize(Widget? widget, int width, int height)
    {
        if (!widget.IsAlive()) return;
        if (width >= 0) widget.width = width;
        if (height >= 0) widget.height = height;
    }

    /// <summary>Plays a tween from its beginning, or backwards from its end.</summary>
    public static void DoTween(Tween? tweener, bool forward)
    {
        if (!tweener.IsAlive()) return;
        // Play() sets the direction, which decides at which end of the tween the beginning is.
        tweener.Play(forward);
        tweener.ResetToBeginning();
    }

    /// <inheritdoc cref="DoTween(Tween?, bool)"/>
    public static void DoTween(GameObject? obj, bool forward)
    {
        if (obj.IsAlive()) DoTween(obj.Get<Tween>(), forward);
    }

    /// <summary>Stops a tween and shows its beginning.</summary>
    public static void StopTween(Tween? tweener)
    {
        if (!tweener.IsAlive()) return;
        tweener.ResetToBeginning();
        tweener.Enabled = false;
    }

    /// <inheritdoc cref="StopTween(Tween?)"/>
    public static void StopTween(GameObject? obj)
    {
        if (obj.IsAlive()) StopTween(obj.Get<Tween>());
    }

    /// <summary>Sets how an icon and the text beside it are aligned.</summary>
    /// <param name="anchorType">A value of <see cref="UIImageLabel.EPivot"/>.</param>
    public static void SetImageLabelAnchor(GameObject? obj, int anchorType)
    {
        if (obj.IsAlive() && obj.Get<UIImageLabel>() is { } pair) pair.Pivot = (UIImageLabel.EPivot)anchorType;
    }

    /// <summary>Sets whether the children of a grid appear group by group.</summary>
    public static void EnableGridFadeInEffect(GameObject? obj, bool active)
    {
        if (obj.IsAlive()) obj.GetOrAdd<UIGridFadeInEffect>().Enabled = active;
    }

    /// <summary>Sets the clip that the object plays when no clip is named.</summary>
    public static void SetDefaultAnimationClip(Animation? animation, string? clipName)
    {
        if (animation.IsAlive() && animation[clipName ?? ""] is { } state) animation.DefaultClip = state.Clip;
    }
}

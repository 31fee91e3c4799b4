using Trelm.Content;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>This part of the class changes widgets of the user interface.</summary>
public static partial class LuaAssistantCommonUtil
{
    /// <summary>Depth that is returned for a missing object.</summary>
    const int NoDepth = -1;

    /// <summary>Depth that is returned for an object without a panel above it.</summary>
    const int DepthWithoutPanel = 15000;

    /// <summary>Number of parents that are searched for an object's panel, starting with the nearest.</summary>
    const int MostLevels = 20;

    /// <summary>Sets the opacity of an object that is usually changed by its animation clips.</summary>
    public static void SetAnimatedAlpha(GameObject? obj, float alpha)
    {
        if (obj.IsAlive() && obj.Get<AnimatedAlpha>() is { } animated) animated.alpha = Maths.Clamp01(alpha);
    }

    public static void SetNumSpriteValue(UINumSprite? inNumSprite, string? inValue)
    {
        if (inNumSprite.IsAlive()) inNumSprite.intValue = inValue ?? "";
    }

    /// <summary>Sets whether a button changes its size while it is pressed.</summary>
    /// <param name="originalVal">Scale of the button while it is not pressed.</param>
    public static void SetBtnScaleCtrlState(UIBtnPressScaleCtrl? ctrl, bool isEnable, float originalVal)
    {
        if (ctrl.IsAlive()) ctrl.SetBtnScaleCtrlState(isEnable, originalVal);
    }

    /// <summary>Sets whether a button repeats its click while it is held down.</summary>
    public static void SetLongPressEnable(GameObject? obj, bool isEnable)
    {
        if (obj.IsAlive() && obj.Get<LongPressedButton>() is { } button) button.Enabled = isEnable;
    }

    public static void OnValueChangeInToggleEffect(GameObject obj) => obj.Get<UIToggleEffect>()?.OnValueChange();

    /// <summary>Returns the bounds of all widgets below an object, in world coordinates.</summary>
    public static Bounds CalculateAbsoluteWidgetBounds(Transform trans) => WidgetBounds.World(trans);

    /// <summary>
    /// Returns the depth of the nearest panel among the first 20 parents of an object, -1 for a missing object, or 15000 when none of these
    /// parents has a panel.
    /// </summary>
    public static int GetParentPanelDepth(GameObject? obj)
    {
        if (!obj.IsAlive()) return NoDepth;
        var parent = obj.Transform.Parent;
        for (var level = 0; level < MostLevels && parent is not null; level++)
        {
            if (parent.Get<WidgetPanel>() is { } panel) return panel.depth;
            parent = parent.Parent;
        }
        return DepthWithoutPanel;
    }

    /// <summary>Resizes an image to the size of a texture, multiplied by a ratio.</summary>
    public static void AdjustUIImageRangeByPicRange(UIImage? image, Texture? pic, float adjustRatio)
    {
        if (!image.IsAlive() || !pic.IsAlive()) return;
        image.width = Convert.ToInt32(pic.Width * adjustRatio);
        image.height = Convert.ToInt32(pic.Height * adjustRatio);
    }

    /// <summary>Sets whether a label is drawn with a shadow, an outline or neither.</summary>
    /// <param name="type">A value of <see cref="LabelEffect"/>.</param>
    public static void SetLabelEffect(UILabel? label, int type)
    {
        if (label.IsAlive()) label.effectKind = (LabelEffect)type;
    }

    /// <summary>Sets how all labels display Arabic texts.</summary>
    /// <param name="isArabic">True to switch the labels to Arabic.</param>
    /// <param name="useTashkeel">True to show the vowel marks, which are otherwise left out.</param>
    /// <param name="useHinduNumbers">True to show Eastern Arabic digits instead of 0 to 9.</param>
    public static void SetArabicStyle(bool isArabic, bool useTashkeel, bool useHinduNumbers)
    {
        UILabel.IsArabic = isArabic;
        UILabel.UseTashkeel = useTashkeel;
        UILabel.UseHinduNumber = useHinduNumbers;
    }

    /// <summary>Replaces the mesh of one part of a 2D character, as soon as the new mesh has been loaded.</summary>
    public static void SetRepleaceObjMesh(GameObject? obj, string? rootname, string? path)
    {
        if (!obj.IsAlive() || obj.Transform.Find("Mesh") is not { } meshRoot) return;
        if (meshRoot.Object.GetAllBelow<SpriteMeshInstance>().Find(part => part.Name == rootname) is not { } part) return;
        // This component keeps the mesh loaded as long as the part uses it.
        var reference = part.Object.GetOrAdd<AssetHold>();
        reference.Wanted = path;
        ResourcesMgr.Instance.LoadAsync<SpriteMesh>(path ?? "", loaded =>
        {
            // If another mesh has been requested while this one was loading, ignore this one.
            var isOutdated = reference.Wanted != path;
            if (!part.IsAlive() || !loaded.IsAlive() || isOutdated) return;
            part.SpriteMesh = loaded;
            reference.Hold(loaded);
        });
    }
}

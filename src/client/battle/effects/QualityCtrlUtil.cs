using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Chooses between the simple and the detailed version of an effect.</summary>
public static class QualityCtrlUtil
{
    /// <summary>Returns the resource id of the version for the current quality level, or an empty string when there is no effect.</summary>
    public static string GetFxResId(string? resId)
    {
        if (string.IsNullOrEmpty(resId)) return "";
        var isSimple = QualityCtrlMgr.Instance.GetFeatureLevel(FeatureType.Particles) == FeatureLevel.Low;
        return isSimple ? resId : resId + "_hd";
    }
}

using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Chooses between the simple and the detailed version of an effect, depending on the quality settings.</summary>
public static class QualityCtrlUtil
{
    /// <summary>Returns the resource id of the version that fits the quality settings.</summary>
    /// <param name="resId">Resource id of the simple version. If it is null or empty, so is the result.</param>
    public static string GetFxResId(string? resId)
    {
        if (string.IsNullOrEmpty(resId)) return "";
        var isSimple = QualityCtrlMgr.Instance.GetFeatureLevel(FeatureType.Particles) == FeatureLevel.Low;
        return isSimple ? resId : resId + "_hd";
    }
}

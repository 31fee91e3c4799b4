namespace Trelm.Map;

/// <summary>In which form a map's store writes its nodes.</summary>
public sealed class ExportSetting(ExportSetting.ExportType type)
{
    public enum ExportType { Editor, Runtime, Server }

    public ExportType currentType = type;

    /// <summary>The form to return to.</summary>
    public ExportType originType;

    /// <summary>The server's form for one city instead of the whole world; so far both are the same.</summary>
    public bool asMapInstance;

    public ExportType type => currentType;

    public void SwitchType(ExportType newType) => (originType, currentType) = (currentType, newType);
    public void RestoreType() => currentType = originType;
}

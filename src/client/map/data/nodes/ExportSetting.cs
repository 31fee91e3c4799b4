namespace Trelm.Map;

/// <summary>Format in which the nodes of a map are written: for the map editor, the running game or the server.</summary>
public sealed class ExportSetting(ExportSetting.ExportType type)
{
    public enum ExportType { Editor, Runtime, Server }

    public ExportType currentType = type;

    /// <summary>Format to which <see cref="RestoreType"/> returns.</summary>
    public ExportType originType;

    /// <summary>Selects the server's format for a single city instead of the whole world. So far both formats are the same.</summary>
    public bool asMapInstance;

    /// <summary>The current format, which is set through <see cref="currentType"/>.</summary>
    public ExportType type => currentType;

    public void SwitchType(ExportType newType)
    {
        originType = currentType;
        currentType = newType;
    }

    public void RestoreType() => currentType = originType;
}

namespace Trelm.Scripts;

/// <summary>Lists the controls of a window or script component by name. The script finds them in its table View.</summary>
public sealed class UILuaOutlet : Component
{
    /// <summary>Whether the script gets one control or a list of controls under a name.</summary>
    public enum ExportType { SingleObject = 0, ListObject = 1 }

    /// <summary>The controls that the script gets under one name.</summary>
    public sealed class OutletInfo
    {
        public string Name = "";
        public ExportType ExportType;

        /// <summary>The objects or components that the script gets.</summary>
        public EngineObject?[]? Objects;
    }

    public List<OutletInfo> OutletInfos = [];
}

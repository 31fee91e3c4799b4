namespace Trelm.Scripts;

/// <summary>Lists the controls of a window or script component by name. The script finds them in its table View.</summary>
public sealed class UILuaOutlet : Component
{
    public enum ExportType { SingleObject = 0, ListObject = 1 }

    public sealed class OutletInfo
    {
        public string Name = "";
        public ExportType ExportType;

        /// <summary>The objects or components that the script gets.</summary>
        public EngineObject?[]? Objects;
    }

    public List<OutletInfo> OutletInfos = [];
}

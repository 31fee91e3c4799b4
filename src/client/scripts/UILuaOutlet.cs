namespace Trelm.Scripts;

/// <summary>Names the controls of a window or behaviour, so that its script finds them in its View.</summary>
public sealed class UILuaOutlet : Component
{
    public enum ExportType { SingleObject = 0, ListObject = 1 }

    public sealed class OutletInfo
    {
        public string Name = "";
        public ExportType ExportType;

        /// <summary>Scene objects or components.</summary>
        public EngineObject?[]? Objects;
    }

    public List<OutletInfo> OutletInfos = [];
}

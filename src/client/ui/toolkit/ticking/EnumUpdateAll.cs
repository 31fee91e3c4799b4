namespace Trelm.UI.Kivu;

/// <summary>In both phases.</summary>
public sealed class EnumUpdateAll : EnumUpdate
{
    public override UpdateType GetUpdateType() => UpdateType.Update | UpdateType.LateUpdate;
}

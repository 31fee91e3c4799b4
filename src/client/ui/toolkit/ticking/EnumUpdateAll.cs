namespace Trelm.UI.Kivu;

/// <summary>Selects components that are ticked in both the update phase and the late update phase.</summary>
public sealed class EnumUpdateAll : EnumUpdate
{
    public override UpdateType GetUpdateType() => UpdateType.Update | UpdateType.LateUpdate;
}

namespace Trelm.UI.Kivu;

/// <summary>In the late phase.</summary>
public sealed class EnumOnlyLateUpdate : EnumUpdate
{
    public override UpdateType GetUpdateType() => UpdateType.LateUpdate;
}

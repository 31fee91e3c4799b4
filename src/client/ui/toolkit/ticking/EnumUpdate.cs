namespace Trelm.UI.Kivu;

/// <summary>Says when the group of a component type is ticked: never, for the base.</summary>
public class EnumUpdate
{
    public virtual UpdateType GetUpdateType() => UpdateType.None;
}

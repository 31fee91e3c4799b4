namespace Trelm.UI.Kivu;

/// <summary>
/// Selects the phases of the frame in which a type of components is ticked. It is the second type argument of
/// <see cref="UpdatableT{T,E}"/>. This base class selects no phase.
/// </summary>
public class EnumUpdate
{
    public virtual UpdateType GetUpdateType() => UpdateType.None;
}

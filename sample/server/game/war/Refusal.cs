namespace Trelm.Sample.Server.Game;

/// <summary>The reason why an order is refused. The client has a text for each of them.</summary>
enum Refusal
{
    /// <summary>The order is carried out.</summary>
    None,
    Impossible,
    /// <summary>No path leads to the target.</summary>
    NoWay,
    /// <summary>All of the land that was to be scouted is uncovered already.</summary>
    AllKnown,
}

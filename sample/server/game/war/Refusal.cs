namespace Trelm.Sample.Server.Game;

/// <summary>Why an order is not carried out; the client has words for each reason.</summary>
enum Refusal
{
    /// <summary>It is carried out.</summary>
    None,
    Impossible,
    NoWay,
    AllKnown,
}

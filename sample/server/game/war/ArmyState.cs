namespace Trelm.Sample.Server.Game;

/// <summary>What an army does, as the client is told.</summary>
enum ArmyState : uint { Waiting, Marching, Fighting, Retreating, DugIn }

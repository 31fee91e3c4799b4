namespace Trelm.Sample.Server.Game;

/// <summary>What an army is doing. The client knows the states by these numbers.</summary>
enum ArmyState : uint { Waiting, Marching, Fighting, Retreating, DugIn }

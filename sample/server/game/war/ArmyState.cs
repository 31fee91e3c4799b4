namespace Trelm.Sample.Server.Game;

/// <summary>The state of an army. The client knows the states by these numbers.</summary>
enum ArmyState : uint { Waiting, Marching, Fighting, Retreating, DugIn }

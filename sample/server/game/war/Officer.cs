namespace Trelm.Sample.Server.Game;

/// <summary>The officer who leads an army. The value is the number of the officer's skill in GameData/Skills.lua.</summary>
enum Officer : uint { None, Vera, Noor }

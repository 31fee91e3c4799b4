namespace Trelm.Sample.Server.Game;

/// <summary>Who leads an army; the number is that of the skill in GameData/Skills.lua.</summary>
enum Officer : uint { None, Vera, Noor }

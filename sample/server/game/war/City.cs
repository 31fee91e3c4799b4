namespace Trelm.Sample.Server.Game;

/// <summary>A map and its place in the world, whose nodes all maps share.</summary>
/// <param name="Row">The node of the world where it begins, which lies in the first column.</param>
/// <param name="Type">What the client takes it for: 0 the world outside, 2 a dungeon.</param>
sealed record City(uint Id, string Path, uint Row, uint Type)
{
    /// <summary>Columns and rows of the world.</summary>
    const uint Width = 600, Height = 800;

    public static readonly City Island = new(1, "assets/trelm/maps/isle.asset", 0, 0), Mines = new(2, "assets/trelm/maps/mines.asset", 400, 2);

    public Message Tell() => new Message(MessageKind.City).Add(Id).Add(Path).Add(Row).Add(Type).Add(Width).Add(Height);
}

namespace Trelm.Sample.Server.Game;

/// <summary>A map that players can visit, and its place in the world. All maps are parts of one large grid of nodes.</summary>
/// <param name="Row">The row of the world's grid in which the map begins. Each map begins in the first column.</param>
/// <param name="Type">The kind of place for the client: 0 for the open world, 2 for a dungeon.</param>
sealed record City(uint Id, string Path, uint Row, uint Type)
{
    /// <summary>Number of columns and rows in the world's grid.</summary>
    const uint Width = 600, Height = 800;

    public static readonly City Island = new(1, "assets/trelm/maps/isle.asset", Row: 0, Type: 0);

    // If you change the row, also move the clouds around the mines (assets/trelm/maps/minesclouds.prefab and minesclouds.mat).
    public static readonly City Mines = new(2, "assets/trelm/maps/mines.asset", Row: 400, Type: 2);

    public Message Tell() => new Message(MessageKind.City).Add(Id).Add(Path).Add(Row).Add(Type).Add(Width).Add(Height);
}

namespace Trelm.Sample.Server.Game;

/// <summary>
/// Knows which nodes of the map a player has uncovered. The map is divided into square cells with one bit for each node. The first node of
/// a cell is the highest bit of its first byte.
/// </summary>
sealed class Fog(Ground ground)
{
    /// <summary>Number of nodes along each side of a cell.</summary>
    public const uint CellSize = 8;
    const int Side = (int)CellSize;

    readonly Dictionary<int, byte[]> cells = [];

    public int CellsInRow => ground.Width / Side;

    /// <summary>Indices of the cells in which at least one node is uncovered.</summary>
    public IEnumerable<int> Known => cells.Keys;

    /// <summary>Returns true when the player has uncovered a node.</summary>
    public bool IsOpen(int node)
    {
        var (cell, bit) = Find(node);
        return cells.TryGetValue(cell, out var bits) && (bits[bit / 8] & MaskOf(bit)) != 0;
    }

    /// <summary>Uncovers a node.</summary>
    public void Open(int node)
    {
        var (cell, bit) = Find(node);
        if (!cells.TryGetValue(cell, out var bits))
        {
            bits = new byte[Side * Side / 8];
            cells.Add(cell, bits);
        }
        bits[bit / 8] |= MaskOf(bit);
    }

    public int CellOf(int node) => Find(node).Cell;

    /// <summary>Builds a message with the uncovered nodes of the given cells.</summary>
    public Message Tell(params ICollection<int> numbers)
    {
        var message = new Message(MessageKind.Fog).Add((uint)ground.Width).Add((uint)ground.Height).Add(CellSize).Add((uint)numbers.Count);
        foreach (var cell in numbers) message.Add((uint)cell).Add(cells[cell]);
        return message;
    }

    /// <summary>Returns the index of a node's cell, and the number of the node's bit in that cell.</summary>
    (int Cell, int Bit) Find(int node)
    {
        var (x, y) = (node % ground.Width, node / ground.Width);
        var cell = x / Side + y / Side * CellsInRow;
        var bit = x % Side + y % Side * Side;
        return (cell, bit);
    }

    static byte MaskOf(int bit) => (byte)(0x80 >> bit % 8);
}

namespace Trelm.Tools;

/// <summary>Result of a simulated battle between two sides.</summary>
[Exposed]
public sealed class SimRes
{
    public int attackWin = -1, defendWin = -1;
    public float[] attackHp = new float[5], defendHp = new float[5];
    public int[] attackDead = new int[5], defendDead = new int[5];
}

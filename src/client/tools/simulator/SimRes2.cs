namespace Trelm.Tools;

/// <summary>Result of a simulated battle of one player against three enemies.</summary>
[Exposed]
public sealed class SimRes2
{
    public int playerWin;
    public float playerHp;
    public int[] foeWin = new int[3];
    public float[] foeHp = new float[3];
    public int levelMonster = -1;
}

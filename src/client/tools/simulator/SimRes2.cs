namespace Trelm.Tools;

/// <summary>How a simulated battle of a player against three foes has ended.</summary>
[Exposed]
public sealed class SimRes2
{
    public int playerWin;
    public float playerHp;
    public int[] foeWin = new int[3];
    public float[] foeHp = new float[3];
    public int levelMonster = -1;
}

namespace Trelm.UI;

/// <summary>Stores the two colours of a gradient and its direction for scripts. It draws nothing itself.</summary>
public sealed class GraSprite : Component
{
    public enum GraType { LeftRightDirection, TopBottomDirection }

    public GraType _GraType;
    public Color _LeftColor = Color.White, _RightColor = Color.White;

    public void InitColor(Color left, Color right, GraType type)
    {
        _LeftColor = left;
        _RightColor = right;
        _GraType = type;
    }
}

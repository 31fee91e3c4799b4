namespace Trelm.Foundation;

/// <summary>Sensitivity and highest speeds with which the card viewer follows the gyroscope.</summary>
public sealed class SetUp
{
    public float sensitivity = 10f, maxXspeed = 0.2f, maxYspeed = 0.5f;
}

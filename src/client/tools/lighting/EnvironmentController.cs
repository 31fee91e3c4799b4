namespace Trelm.Tools;

/// <summary>
/// Turns the sun's light as if the sun circled around the centre of the world. The position of the light does not change.
/// </summary>
public sealed class EnvironmentController : Component
{
    public Light? m_sunLight;

    /// <summary>
    /// Radii of the sun's circle. The sun is at a height of 1, so a smaller radius makes it stand higher in the sky.
    /// </summary>
    public float m_radiusX = 1f, m_radiusZ = 1f;

    /// <summary>Centre of the sun's circle, relative to the centre of the world.</summary>
    public float m_circleOffsetX, m_circleOffsetZ;

    /// <summary>Seconds that the sun needs for one full circle.</summary>
    public float m_circleTime = 60f;

    /// <summary>Seconds since the sun began its current circle.</summary>
    float m_timeCounter;

    /// <summary>Moves the sun on its circle.</summary>
    protected override void OnFrame()
    {
        if (m_timeCounter >= m_circleTime) m_timeCounter -= m_circleTime;
        if (m_sunLight.IsAlive())
        {
            var (sin, cos) = MathF.SinCos(MathF.Tau * m_timeCounter / m_circleTime);
            // The light shines from a point on the circle, which lies at a height of 1, towards the centre of the world.
            Vector3 from = new(m_circleOffsetX + m_radiusX * cos, 1f, m_circleOffsetZ + m_radiusZ * sin);
            m_sunLight.Transform.Rotation = Rotation.Look((-from).Normalised());
        }
        m_timeCounter += Clock.Delta;
    }
}

using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>The ground around the main camera in which units are processed. It holds no units yet.</summary>
[Exposed]
public sealed class ObjectActivationZone
{
    /// <summary>What the zone switches on when it comes into view, and off when it is well out of it.</summary>
    public interface IActivationUnit
    {
        void Activate();
        void Deactivate();
        Bounds bounds { get; }
    }

    /// <summary>Whether any of a box is in view.</summary>
    public bool TestAABB(Bounds bounds) => true;

    /// <summary>The unit's place in the zone, by which it is moved and removed; null outside the map.</summary>
    public QTElement? AddUnit(IActivationUnit unit, float x, float z, float radius) => null;

    public void UpdateUnit(ref QTElement? element, float x, float z) { }
    public void RemoveUnit(ref QTElement? element) => element = null;

    /// <summary>The zone follows the camera by itself: a restart leaves it nothing to do.</summary>
    public void OnRestartGame() { }

    /// <inheritdoc cref="OnRestartGame"/>
    public void OnChangeMap() { }
}

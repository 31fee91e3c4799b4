namespace Trelm.Battle;

/// <summary>What pulls a figure to its place, and pushes it away from others.</summary>
public sealed class InstancedForceManager(InstancedCombatUnit unit)
{
    readonly InstancedCombatUnit _inst = unit;

    public void Destroy() { }

    /// <summary>Forgets whom it touches.</summary>
    public void OnReconnect() { }

    /// <summary>The figure has moved.</summary>
    public void Update(float dt) { }

    public void SetColliderEnable(bool enable) { }

    /// <summary>By this number others leave it alone.</summary>
    public int GetWhiteInstanceID() => 0;

    /// <summary>Who has this number never pushes the figure.</summary>
    public void AddWhite(int id) { }
    public void RemoveWhite(int id) { }

    /// <summary>Away from all that it touches.</summary>
    /// <param name="blockOther">Only allies push: for a figure that stands in its place.</param>
    public Vector3 GetRepulsiveForce(bool blockOther) => default;

    /// <param name="t">Seconds on the way: the pull grows.</param>
    public static Vector3 GetCohesionForce(Vector3 direction, float t) => default;

    /// <inheritdoc cref="GetCohesionForce(Vector3, float)"/>
    public static Vector3 GetCohesionForce(Vector3 target, Vector3 position, float t) => default;

    /// <summary>For a figure that walks back to its place.</summary>
    public static Vector3 GetResetCohesionForce(Vector3 target, Vector3 position, float t) => default;
}

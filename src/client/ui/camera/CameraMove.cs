namespace Trelm.UI;

/// <summary>
/// Lets developers fly a camera through a scene: the keys W, A, S and D move the camera's object, and dragging with the right mouse button
/// turns it.
/// </summary>
public sealed class CameraMove : Component
{
    static readonly Vector3 kUpDirection = Vector3.UnitY;

    /// <summary>Distance in world units per second.</summary>
    public float moveSpeed = 30f;

    /// <summary>Degrees for each pixel that the mouse moves.</summary>
    public float rotateSpeed = 0.2f;

    /// <summary>Position of the mouse in the last frame, or null when its right button was not pressed.</summary>
    Vector2? lastPointer;

    /// <summary>Moves the object while one of the keys is pressed.</summary>
    protected override void OnFrame()
    {
        TurnWithMouse();
        var sideways = (Input.IsDown(Key.D) ? 1f : 0f) - (Input.IsDown(Key.A) ? 1f : 0f);
        var ahead = (Input.IsDown(Key.W) ? 1f : 0f) - (Input.IsDown(Key.S) ? 1f : 0f);
        if (sideways == 0f && ahead == 0f) return;
        var forward = Transform.Rotation.Forward();
        var direction = sideways * Vector3.Cross(kUpDirection, forward) + ahead * forward;
        Transform.Position += direction * (moveSpeed * Clock.Delta);
    }

    /// <summary>Turns the object while the right mouse button is pressed.</summary>
    void TurnWithMouse()
    {
        var pointer = Input.IsDown(Key.RightButton) ? Input.Pointer : null;
        if (pointer is { } position && lastPointer is { } lastPosition)
        {
            // The picture follows the mouse. For this, the camera turns the opposite way: to the left when the mouse moves to the right,
            // and down when the mouse moves up.
            var turn = (position - lastPosition) * rotateSpeed;
            Transform.Euler += new Vector3(turn.Y, -turn.X, 0f);
        }
        lastPointer = pointer;
    }
}

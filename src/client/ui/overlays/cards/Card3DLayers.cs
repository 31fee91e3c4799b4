namespace Trelm.UI;

/// <summary>
/// Base of the cards with a 3D effect. The layers of a card move by different distances, so that the card seems to have depth.
/// </summary>
public abstract class Card3DLayers : Component
{
    /// <summary>How the layers follow their targets: by moving, by rotating, or by both.</summary>
    [Exposed]
    public enum MotionMode { Position = 1, Rotation, All }

    /// <summary>
    /// Whether the layers move to a target, turn to it, or do both. The same three numbers of a target serve as a position and as angles. A
    /// template that leaves this at 0 also gets both.
    /// </summary>
    [Exposed] public MotionMode motionMode;

    /// <summary>Factor for the movement along each axis; -1 reverses its direction.</summary>
    [Exposed] public Vector3 ReversePosition = Vector3.One;

    /// <summary>Seconds for which the device must be still before the layers move back. Only used with the gyroscope.</summary>
    [Exposed] public float stayTime = 3f;

    /// <summary>The objects that are moved as layers.</summary>
    [Exposed] public List<GameObject> targetList = [];

    /// <summary>Current target of each layer.</summary>
    protected readonly List<Vector3> curTransformList = [];

    /// <summary>Rest position of each layer.</summary>
    protected readonly List<Vector3> origTransformList = [];

    /// <summary>Stores the positions of the layers as their rest positions.</summary>
    protected override void OnCreated()
    {
        foreach (var layer in targetList)
        {
            var position = layer.IsAlive() ? layer.Transform.LocalPosition : Vector3.Zero;
            curTransformList.Add(position);
            origTransformList.Add(position);
        }
    }

    /// <summary>Sets the target of a layer, and moves the layer a share of the remaining way to it.</summary>
    /// <param name="factor">The share, from 0 to 1.</param>
    protected void Follow(int index, Vector3 target, float factor)
    {
        curTransformList[index] = target;
        var layer = targetList[index].Transform;
        if (motionMode != MotionMode.Rotation) layer.LocalPosition = Maths.Lerp(layer.LocalPosition, target, factor);
        if (motionMode != MotionMode.Position) layer.LocalRotation = Rotation.Lerp(layer.LocalRotation, Rotation.Euler(target), factor);
    }

    /// <summary>
    /// Moves a layer back towards its rest position. However long the frame, the layer does not move beyond this position.
    /// </summary>
    /// <param name="factor">Share of the remaining way that the layer moves. A value of 1 or more moves it the whole way.</param>
    /// <returns>The square of the distance that is left.</returns>
    protected float MoveTowardsRest(int index, float factor)
    {
        if (!targetList[index].IsAlive()) return 0f;
        var layer = targetList[index].Transform;
        var position = Maths.Lerp(layer.LocalPosition, origTransformList[index], factor);
        layer.LocalPosition = position;
        curTransformList[index] = position;
        return Vector3.DistanceSquared(layer.LocalPosition, origTransformList[index]);
    }
}

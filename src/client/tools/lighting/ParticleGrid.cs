namespace Trelm.Tools;

/// <summary>
/// Shows rain or snow wherever the camera looks. Nine copies of the effect form a 3 × 3 grid; when the camera moves on, the row or column
/// that it leaves behind is moved to the opposite side.
/// </summary>
sealed class ParticleGrid
{
    /// <summary>The copies by column and row. The copy in the middle is where the camera looks.</summary>
    readonly GameObject[,] particleInstances = new GameObject[3, 3];

    /// <summary>Distances between neighbouring copies.</summary>
    readonly float stepX, stepZ;

    /// <summary>Position of the middle copy of the effect.</summary>
    Vector3 indexCenter;

    /// <summary>Creates the copies. They stay inactive until the first <see cref="Update"/>.</summary>
    /// <param name="stepX">Distance between neighbouring copies along x.</param>
    /// <param name="stepZ">Distance between neighbouring copies along z.</param>
    public ParticleGrid(GameObject particle, Vector3 center, float stepX, float stepZ)
    {
        this.stepX = stepX;
        this.stepZ = stepZ;
        indexCenter = center;
        for (var x = 0; x < 3; x++)
            for (var z = 0; z < 3; z++)
            {
                // The copy with the indices 1 and 1 is in the middle.
                var copy = GameObject.Copy(particle);
                copy.Transform.SetPlace(center + new Vector3((x - 1) * stepX, 0f, (z - 1) * stepZ), Quaternion.Identity);
                copy.SetActive(false);
                particleInstances[x, z] = copy;
            }
    }

    /// <summary>Returns the point that the main camera sees in the middle of the screen, at the given distance.</summary>
    public static Vector3 Center(float distance)
    {
        if (Camera.Main is not { } camera) return Vector3.Zero;
        return camera.ScreenToWorld(new(Screen.Width / 2, Screen.Height / 2, distance));
    }

    /// <summary>Lets the grid follow the camera by at most one column and one row, and makes the effects visible.</summary>
    public void Update(Vector3 center)
    {
        var movement = center - indexCenter;
        if (MathF.Abs(movement.X) > stepX) ShiftColumns(MathF.Sign(movement.X));
        if (MathF.Abs(movement.Z) > stepZ) ShiftRows(MathF.Sign(movement.Z));
        indexCenter = particleInstances[1, 1].Transform.Position;
        SetActive(true);
    }

    public void SetActive(bool isActive)
    {
        foreach (var instance in particleInstances)
            if (instance.IsAlive()) instance.SetActive(isActive);
    }

    public void Destroy()
    {
        foreach (var instance in particleInstances)
            if (instance.IsAlive()) EngineObject.Destroy(instance);
    }

    /// <summary>Moves the column that is farthest behind to the front.</summary>
    /// <param name="direction">The direction of the camera's movement along x: 1 or -1.</param>
    void ShiftColumns(int direction)
    {
        // When the camera moves to higher x, column 0 is behind and column 2 is in front. Otherwise it is the other way round. The column
        // behind jumps over the whole grid, which is three steps wide.
        int back = 1 - direction, front = 1 + direction;
        for (var z = 0; z < 3; z++)
        {
            var moved = particleInstances[back, z];
            moved.Transform.Position += new Vector3(3f * direction * stepX, 0f, 0f);
            particleInstances[back, z] = particleInstances[1, z];
            particleInstances[1, z] = particleInstances[front, z];
            particleInstances[front, z] = moved;
        }
    }

    /// <summary>Moves the row that is farthest behind to the front.</summary>
    /// <param name="direction">The direction of the camera's movement along z: 1 or -1.</param>
    void ShiftRows(int direction)
    {
        // When the camera moves to higher z, row 0 is behind and row 2 is in front. Otherwise it is the other way round. The row behind
        // jumps over the whole grid, which is three steps long.
        int back = 1 - direction, front = 1 + direction;
        for (var x = 0; x < 3; x++)
        {
            var moved = particleInstances[x, back];
            moved.Transform.Position += new Vector3(0f, 0f, 3f * direction * stepZ);
            particleInstances[x, back] = particleInstances[x, 1];
            particleInstances[x, 1] = particleInstances[x, front];
            particleInstances[x, front] = moved;
        }
    }
}

namespace Trelm.Tools;

/// <summary>
/// Shows rain or snow wherever the camera looks. Nine copies of the effect form a 3 × 3 grid; when the camera moves on, the row or column
/// that it leaves behind is moved to the opposite side.
/// </summary>
sealed class ParticleGrid
{
    /// <summary>The copies by column and row. The copy in the middle is where the camera looks.</summary>
    readonly GameObject[,] particleInstances = new GameObject[3, 3];

    readonly float stepX, stepZ;
    Vector3 indexCenter;

    /// <summary>Creates the copies. They stay inactive until the first <see cref="Update"/>.</summary>
    public ParticleGrid(GameObject particle, Vector3 center, float stepX, float stepZ)
    {
        (this.stepX, this.stepZ, indexCenter) = (stepX, stepZ, center);
        for (var x = 0; x < 3; x++)
            for (var z = 0; z < 3; z++)
            {
                var copy = GameObject.Copy(particle);
                copy.Transform.SetPlace(center + new Vector3((x - 1) * stepX, 0f, (z - 1) * stepZ), Quaternion.Identity);
                copy.SetActive(false);
                particleInstances[x, z] = copy;
            }
    }

    /// <summary>Returns the point that the main camera sees in the middle of the screen, at the given distance.</summary>
    public static Vector3 Center(float distance) => Camera.Main is { } camera ? camera.ScreenToWorld(new(Screen.Width / 2, Screen.Height / 2, distance)) : Vector3.Zero;

    /// <summary>Moves the grid after the camera, by at most one column and one row, and makes the effects visible.</summary>
    public void Update(Vector3 center)
    {
        var way = center - indexCenter;
        if (MathF.Abs(way.X) > stepX) ShiftColumns(MathF.Sign(way.X));
        if (MathF.Abs(way.Z) > stepZ) ShiftRows(MathF.Sign(way.Z));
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

    void ShiftColumns(int side)
    {
        for (var z = 0; z < 3; z++)
        {
            var last = particleInstances[1 - side, z];
            last.Transform.Position += new Vector3(3f * side * stepX, 0f, 0f);
            (particleInstances[1 - side, z], particleInstances[1, z], particleInstances[1 + side, z]) = (particleInstances[1, z], particleInstances[1 + side, z], last);
        }
    }

    void ShiftRows(int side)
    {
        for (var x = 0; x < 3; x++)
        {
            var last = particleInstances[x, 1 - side];
            last.Transform.Position += new Vector3(0f, 0f, 3f * side * stepZ);
            (particleInstances[x, 1 - side], particleInstances[x, 1], particleInstances[x, 1 + side]) = (particleInstances[x, 1], particleInstances[x, 1 + side], last);
        }
    }
}

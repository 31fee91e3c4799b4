namespace Trelm.Tools;

/// <summary>Rain or snow wherever the camera looks: nine copies of an effect in a square, of which a row moves to the other side when the camera has left it behind.</summary>
sealed class ParticleGrid
{
    /// <summary>By column and row; the middle one is under the camera.</summary>
    readonly GameObject[,] particleInstances = new GameObject[3, 3];

    readonly float stepX, stepZ;
    Vector3 indexCenter;

    /// <summary>Nothing shows before the first <see cref="Update"/>.</summary>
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

    /// <summary>The point in the middle of the screen, at a distance from the main camera.</summary>
    public static Vector3 Center(float distance) => Camera.Main is { } camera ? camera.ScreenToWorld(new(Screen.Width / 2, Screen.Height / 2, distance)) : Vector3.Zero;

    /// <summary>Follows the camera by one column and one row at most.</summary>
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

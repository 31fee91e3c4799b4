namespace Trelm.Battle;

/// <summary>Turns its object towards the main camera.</summary>
public sealed class FX_Billboard : FX_Component
{
    public enum BillboardMode
    {
        /// <summary>Always faces the camera.</summary>
        Billboard,

        /// <summary>Turns only about the Z axis of the world.</summary>
        StretchedBillboard,

        /// <summary>Lies flat, wherever the camera is.</summary>
        HorizontalBillboard,

        /// <summary>Stays upright and turns only about the vertical axis.</summary>
        VerticalBillboard,
    }

    public BillboardMode Mode;

    /// <summary>Turns the object to the main camera, as far as the mode allows.</summary>
    protected override void OnFrame()
    {
        if (Camera.Main is not { } camera) return;
        var toCamera = camera.Transform.Position - Transform.Position;
        switch (Mode)
        {
            case BillboardMode.Billboard: Transform.Rotation = Rotation.Look(toCamera); break;
            case BillboardMode.StretchedBillboard:
                // The X axis of the object stays parallel to the Z axis of the world, so the object can only turn about this axis. For
                // this, its upward direction has to be perpendicular to the Z axis and to the direction of the camera.
                toCamera.Z = 0f;
                var upwards = Vector3.Cross(toCamera, Vector3.UnitZ);
                Transform.Rotation = Rotation.Look(toCamera, upwards);
                break;
            // The object faces upwards.
            case BillboardMode.HorizontalBillboard: Transform.Rotation = Rotation.AngleAxis(-90f, Vector3.UnitX); break;
            case BillboardMode.VerticalBillboard: Transform.Rotation = Rotation.Look(toCamera with { Y = 0f }); break;
        }
    }
}

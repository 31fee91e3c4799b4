namespace Trelm.Battle;

/// <summary>
/// Encodes the pose of a bone as four pixels, and decodes it. Each number has 16 bits, which are split into two colour channels.
/// </summary>
public sealed partial class AnimationDataSet
{
    const int PixelsPerBone = 4;

    /// <summary>Largest coordinate that can be encoded. Coordinates range from -32 to 32.</summary>
    const float PositionRange = 32f;

    /// <summary>
    /// Encodes one component of a quaternion, from -1 to 1, as two colour channels from 0 to 1. The number becomes an integer from 0 to
    /// 65535, and each channel stores one of its two bytes.
    /// </summary>
    public static void EncodeQFloat(float value, out float high, out float low)
    {
        var number = (int)((value * 0.5f + 0.5f) * 65535f);
        var highByte = number / 256;
        var lowByte = number - highByte * 256;
        high = highByte / 255f;
        low = lowByte / 255f;
    }

    /// <summary>Encodes one coordinate of a position, from -32 to 32, as two colour channels from 0 to 1.</summary>
    public static void EncodeVFloat(float value, out float high, out float low) => EncodeQFloat(value / PositionRange, out high, out low);

    /// <summary>Decodes one component of a quaternion. This is the inverse of <see cref="EncodeQFloat"/>.</summary>
    public static void DecodeQFloat(float high, float low, out float value) => value = (high * 255f * 256f + low * 255f) / 32767.5f - 1f;

    /// <summary>Decodes one coordinate of a position. This is the inverse of <see cref="EncodeVFloat"/>.</summary>
    public static void DecodeVFloat(float high, float low, out float value)
    {
        DecodeQFloat(high, low, out value);
        value *= PositionRange;
    }

    /// <summary>
    /// Writes the rotation and position of a bone to its four pixels. Channels B and A of the last pixel stay unchanged: B belongs to
    /// <see cref="EncodeWeaponData"/>, and A is not used.
    /// </summary>
    public static void EncodeFrame(Quaternion rotation, Vector3 position, Span<Color> pixels)
    {
        EncodeQFloat(rotation.X, out pixels[0].R, out pixels[0].G);
        EncodeQFloat(rotation.Y, out pixels[0].B, out pixels[0].A);
        EncodeQFloat(rotation.Z, out pixels[1].R, out pixels[1].G);
        EncodeQFloat(rotation.W, out pixels[1].B, out pixels[1].A);
        EncodeVFloat(position.X, out pixels[2].R, out pixels[2].G);
        EncodeVFloat(position.Y, out pixels[2].B, out pixels[2].A);
        EncodeVFloat(position.Z, out pixels[3].R, out pixels[3].G);
    }

    /// <summary>Reads the position and rotation of a bone from its four pixels.</summary>
    public static void DecodeFrame(ReadOnlySpan<Color> pixels, out Vector3 position, out Quaternion rotation) =>
        DecodeFrame(pixels[0], pixels[1], pixels[2], pixels[3], out position, out rotation);

    /// <inheritdoc cref="DecodeFrame(ReadOnlySpan{Color}, out Vector3, out Quaternion)"/>
    public static void DecodeFrame(
        in Color pixel0, in Color pixel1, in Color pixel2, in Color pixel3, out Vector3 position, out Quaternion rotation)
    {
        DecodeQFloat(pixel0.R, pixel0.G, out rotation.X);
        DecodeQFloat(pixel0.B, pixel0.A, out rotation.Y);
        DecodeQFloat(pixel1.R, pixel1.G, out rotation.Z);
        DecodeQFloat(pixel1.B, pixel1.A, out rotation.W);
        DecodeVFloat(pixel2.R, pixel2.G, out position.X);
        DecodeVFloat(pixel2.B, pixel2.A, out position.Y);
        DecodeVFloat(pixel3.R, pixel3.G, out position.Z);
    }

    /// <summary>Writes to the last pixel of a bone whether the bone turns with the turret.</summary>
    public void EncodeWeaponData(int bone, Span<Color> pixels) => pixels[3].B = m_isOffSpringOfMainWeapon[bone] > 0f ? 1f : 0f;

    public static Quaternion NormalizeQuaternion(Quaternion q) => Quaternion.Normalize(q);
}

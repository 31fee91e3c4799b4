namespace Trelm.Battle;

/// <summary>The parameters that a state gets when it is entered. Each state gives the fields that it reads a meaning of its own.</summary>
/// <remarks>The lists are not copied and still belong to the caller.</remarks>
public struct FSMChangeStateParam
{
    public float floatVal1, floatVal2;
    public Vector3 vec3Val1, vec3Val2;
    public List<uint>? intlistVal1;
    public bool boolVal1;
    public EKillType killTypeVal1;
    public List<Vector3>? listVec3_1, listVec3_2;
}

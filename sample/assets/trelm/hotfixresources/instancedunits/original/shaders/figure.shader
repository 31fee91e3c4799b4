{
    "name": "Units/Figure",
    "include": ["./pose.glsl"],
    "keywords": ["LOD_LOW", "_DoRotateBones"],
    "properties": { "_Normal": "flat", "_Side": [0, 0, 0, 0] }
}

VARYING vec3 worldNormal;
VARYING vec3 worldPosition;
VARYING vec4 albedo;
VARYING vec3 shine;                     // of the light that runs over the figure
#ifndef LOD_LOW
VARYING vec2 uv;
VARYING vec4 worldTangent;
#endif

#vertex
PER_INSTANCE vec4 _InstanceParam3;      // the light that runs over it, 1 for a monster
PER_INSTANCE vec4 _InstanceColor;
uniform vec4 _GlobalInstancedEnemyColor;
uniform vec4 _Side;                     // the colour of the model's side, where it has one of its own

void main()
{
    vec3 point = position, facing = normal;
    pose(point, facing);
    worldNormal = toWorldNormal(facing);
    worldPosition = toWorld(point);
    gl_Position = viewProjection * vec4(worldPosition, 1.0);

    // where the model's colour is clear, that of the side comes in
    vec3 seen = mix(color.rgb * mix(_InstanceColor.rgb, _Side.rgb, _Side.a), color.rgb, color.a);
    float light = dot(seen, vec3(0.3, 0.59, 0.11));
    seen = mix(seen, light * _GlobalInstancedEnemyColor.rgb * 2.0, _InstanceParam3.z * 0.7 * color.a);
    // what burnt is nearly black
    seen = mix(seen, vec3(light * 0.3), _InstanceParam1.y);
    albedo = vec4(seen, _InstanceColor.a);

    // a band that rises: gold for a promotion; thin, faint and with a pause for a recovery, which takes minutes
    bool recovers = _InstanceParam3.y > 1.5;
    float height = recovers ? mix(-0.5, 8.0, fract(time.x * 0.3 + _InstanceParam3.x)) : mix(-0.5, 3.0, fract(time.x * 0.8 + _InstanceParam3.x));
    float band = _InstanceParam3.y == 0.0 ? 0.0 : 1.0 - abs(point.y - height) * 2.0;
    shine = max(0.0, band) * (recovers ? vec3(0.08, 0.26, 0.1) : vec3(0.9, 0.65, 0.2));

#ifndef LOD_LOW
    uv = uv0.xy;
    worldTangent = vec4(mat3(objectToWorld) * tangent.xyz, tangent.w);
#endif
}

#fragment
uniform sampler2D _Normal;

void main()
{
    // who fades lets more and more pixels through: no order of drawing is needed
    if (albedo.a < 1.0)
    {
        ivec2 at = ivec2(gl_FragCoord.xy) & 3;
        int step = ((at.x ^ at.y) & 1) * 8 + (at.y & 1) * 4 + (((at.x ^ at.y) >> 1) & 1) * 2 + (at.y >> 1);
        if (albedo.a * 16.0 <= float(step) + 0.5) discard;
    }
    vec3 facing = normalize(worldNormal);
#ifndef LOD_LOW
    vec3 relief = texture(_Normal, uv).xyz * 2.0 - 1.0;
    facing = normalize(facing * relief.z + worldTangent.xyz * relief.x + cross(facing, worldTangent.xyz) * worldTangent.w * relief.y);
#endif
    result = vec4(withFog(withLight(albedo.rgb, facing) + shine, worldPosition), 1.0);
}

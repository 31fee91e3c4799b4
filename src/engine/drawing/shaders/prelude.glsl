// This code is placed before that of every shader. It defines two keywords for declarations:
// "VARYING vec2 uv;" passes a value from the vertex to the fragment stage and belongs before the first section.
// "PER_INSTANCE vec4 _Color;" is a value that each instance can have for itself and belongs into the vertex section.
layout(std140) uniform Frame
{
    mat4 view, projection, viewProjection;
    vec4 cameraPosition;    // w is 1 for an orthographic camera, else 0
    vec4 screen;            // width and height in pixels, then 1 / width and 1 / height
    vec4 time;              // game time, its sine, duration of the frame, real time
    vec4 sunDirection;      // direction from the scene towards the sun
    vec4 sunColor, ambientSky, ambientEquator, ambientGround, fogColor;
    vec4 fog;               // mode (0 off, 1 linear, 2 exponential, 3 exponential squared), density, start, end
};

#ifdef VERTEX
#define VARYING out
in vec3 position;
in vec3 normal;
in vec4 tangent;
in vec4 color;
in vec4 uv0;
in vec4 uv1;

#ifdef INSTANCED
#define PER_INSTANCE in
in vec4 placeRow0;
in vec4 placeRow1;
in vec4 placeRow2;
#define objectToWorld transpose(mat4(placeRow0, placeRow1, placeRow2, vec4(0.0, 0.0, 0.0, 1.0)))
#else
#define PER_INSTANCE uniform
uniform mat4 objectToWorld;
#endif

#ifdef SKINNED
in vec4 bones;
in vec4 weights;
uniform vec4 boneRows[480];

vec3 skinned(vec4 point)
{
    vec3 sum = vec3(0.0);
    for (int i = 0; i < 4; i++)
    {
        int row = int(bones[i]) * 3;
        sum += weights[i] * vec3(dot(boneRows[row], point), dot(boneRows[row + 1], point), dot(boneRows[row + 2], point));
    }
    return sum;
}
#define localPosition skinned(vec4(position, 1.0))
#define localNormal skinned(vec4(normal, 0.0))
#else
#define localPosition position
#define localNormal normal
#endif

vec3 toWorld(vec3 point) { return (objectToWorld * vec4(point, 1.0)).xyz; }
vec3 toWorldNormal(vec3 direction) { return normalize(mat3(objectToWorld) * direction); }
vec4 toClip(vec3 point) { return viewProjection * (objectToWorld * vec4(point, 1.0)); }
#endif

#ifdef FRAGMENT
#define VARYING in
out vec4 result;

vec3 ambientLight(vec3 normal)
{
    return mix(ambientEquator.rgb, normal.y > 0.0 ? ambientSky.rgb : ambientGround.rgb, abs(normal.y));
}

vec3 withLight(vec3 albedo, vec3 normal)
{
    return albedo * (ambientLight(normal) + sunColor.rgb * max(0.0, dot(normal, sunDirection.xyz)));
}

vec3 withFog(vec3 seen, vec3 worldPosition)
{
    if (fog.x == 0.0) return seen;
    float range = distance(worldPosition, cameraPosition.xyz);
    float clear = fog.x == 1.0 ? (fog.w - range) / max(fog.w - fog.z, 0.0001)
        : fog.x == 2.0 ? exp(-fog.y * range)
        : exp(-fog.y * fog.y * range * range);
    return mix(fogColor.rgb, seen, clamp(clear, 0.0, 1.0));
}
#endif

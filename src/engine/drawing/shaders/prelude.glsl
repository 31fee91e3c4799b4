// This code is placed before that of every shader. It defines two keywords for declarations:
// "VARYING vec2 uv;" passes a value from the vertex to the fragment stage and belongs before the first section.
// "PER_INSTANCE vec4 _Color;" declares a value that can differ between instances, and belongs into the vertex section.

// The values that are the same for all draws of a camera.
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
// The data of the mesh.
in vec3 position;
in vec3 normal;
in vec4 tangent;
in vec4 color;
in vec4 uv0;
in vec4 uv1;

// The matrix that converts from the space of the mesh to world space. Instances only have its first three rows, because the last row is
// always the same.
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
// Each vertex has up to four bones, with the indices in "bones" and their influence in "weights".
in vec4 bones;
in vec4 weights;
// The first three matrix rows of up to 160 bones.
uniform vec4 boneRows[480];

// Moves a point (w = 1) or a direction (w = 0) in the same way as the bones of the vertex have moved.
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

// The light that reaches a surface from all sides: more of the sky if it faces up, more of the ground if it faces down.
vec3 ambientLight(vec3 normal)
{
    return mix(ambientEquator.rgb, normal.y > 0.0 ? ambientSky.rgb : ambientGround.rgb, abs(normal.y));
}

// The colour of a surface in the light of the sun and its surroundings. "albedo" is the colour of the surface itself.
vec3 withLight(vec3 albedo, vec3 normal)
{
    return albedo * (ambientLight(normal) + sunColor.rgb * max(0.0, dot(normal, sunDirection.xyz)));
}

// Blends a colour with that of the fog. The farther the position is from the camera, the less of the colour remains.
vec3 withFog(vec3 surfaceColor, vec3 worldPosition)
{
    if (fog.x == 0.0) return surfaceColor;
    float range = distance(worldPosition, cameraPosition.xyz);
    float visibility = fog.x == 1.0 ? (fog.w - range) / max(fog.w - fog.z, 0.0001)
        : fog.x == 2.0 ? exp(-fog.y * range)
        : exp(-fog.y * fog.y * range * range);
    return mix(fogColor.rgb, surfaceColor, clamp(visibility, 0.0, 1.0));
}
#endif

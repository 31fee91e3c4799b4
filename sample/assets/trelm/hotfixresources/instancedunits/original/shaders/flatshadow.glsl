// Lays a shape flat on the ground along the light. All shadows write the ground's own depth, so where they overlap only the first one darkens.
VARYING vec4 clip;
flat VARYING vec4 ground;
uniform vec4 _ProjShadowParam;          // the light's direction, how strong shadows are

#vertex
// above what lies on the ground
const float raised = 0.05;

void castShadow(vec3 point)
{
    vec3 light = _ProjShadowParam.xyz;
    point -= light * (max(point.y, 0.0) / min(light.y, -0.1));
    clip = viewProjection * vec4(point.x, raised, point.z, 1.0);
    ground = transpose(inverse(viewProjection)) * vec4(0.0, 1.0, 0.0, -raised);
    gl_Position = clip;
}

#fragment
void main()
{
    // from the middle of the pixel, so that all shadows come to the same depth
    vec2 at = (floor((clip.xy / clip.w * 0.5 + 0.5) * screen.xy) + 0.5) * screen.zw * 2.0 - 1.0;
    gl_FragDepth = 0.5 - 0.5 * (ground.x * at.x + ground.y * at.y + ground.w) / ground.z;
    result = vec4(vec3(1.0 - _ProjShadowParam.w), 1.0);
}

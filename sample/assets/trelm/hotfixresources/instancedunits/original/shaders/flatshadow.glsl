// Lays a shape flat on the ground along the light. The ground writes no depth, and all shadows the same, just before the end of the view:
// they darken what is still bare, and each place once, however many overlap there. Those of the maps' decorations do the same.
uniform vec4 _ProjShadowParam;          // the light's direction, how strong shadows are

#vertex
void castShadow(vec3 point)
{
    vec3 light = _ProjShadowParam.xyz;
    // what has sunk into the ground is put behind the view's end
    float sunk = max(-point.y - 0.15, 0.0);
    point -= light * (max(point.y, 0.0) / min(light.y, -0.1));
    vec4 clip = viewProjection * vec4(point.x, 0.0, point.z, 1.0);
    // divided here: else the depths of two faces would differ by a hair
    gl_Position = clip.w > 0.1 ? vec4(clip.xy / clip.w, 0.999998 + sunk, 1.0) : vec4(2.0, 2.0, 2.0, 1.0);
}

#fragment
// bluish, as the sky still lights the place
void main() { result = vec4(1.0 - _ProjShadowParam.w * vec3(1.24, 1.08, 0.8), 1.0); }

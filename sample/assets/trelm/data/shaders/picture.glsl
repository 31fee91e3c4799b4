// a picture among widgets, with clip.glsl before it: what its colours become stands in the fragment part of another text
VARYING vec2 uv;
VARYING vec4 tint;

#vertex
void main()
{
    uv = uv0.xy;
    tint = color;
    clipAt(position);
    gl_Position = toClip(position);
}

/** A shell's plugin, if it offers every listed method: shells differ, and older ones lack some. */
export function findPlugin<Plugin>(
  plugins: Record<string, unknown> | undefined,
  name: string,
  methods: readonly (keyof Plugin)[],
): Plugin | undefined {
  const plugin = plugins?.[name] as Plugin | undefined;
  return plugin && methods.every((method) => typeof plugin[method] === 'function')
    ? plugin
    : undefined;
}

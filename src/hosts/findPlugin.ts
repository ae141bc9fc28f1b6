/** Returns a plugin of a native shell if it has all listed methods. Older shells lack some of them. */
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

/** Stands in for a plugin method: gets what the client passed and gives the host's answer, or fails. */
export type Behaviour = (input: never) => unknown;
export type Behaviours = Record<string, Record<string, Behaviour>>;

interface HostCall {
  /** Plugin and method, as "Permissions.check". */
  name: string;
  input: unknown;
}

/** The part of a host double that a test holds: what the host was asked, what it answers next, what it tells. */
export interface HostDouble {
  calls: HostCall[];
  /** The inputs of all calls of one method, oldest first. */
  inputsOf(name: string): unknown[];
  /** Overrules the answer of a method; an error makes it fail, a promise makes it wait. */
  answer(name: string, answer: unknown): void;
  /** Raises an event of a plugin at its listeners. */
  emit(plugin: string, event: string, detail?: unknown): void;
  /** Plugins by name, as the host's global holds them. */
  plugins: Record<string, Record<string, unknown>>;
}

export function createHostDouble(behaviours: Behaviours): HostDouble {
  const calls: HostCall[] = [];
  const answers = new Map<string, unknown>();
  const listeners = new Map<string, Set<(detail: unknown) => void>>();

  const addListener = (plugin: string) => async (event: string, listener: () => void) => {
    const key = `${plugin}.${event}`;
    const added = listeners.get(key) ?? new Set();
    listeners.set(key, added.add(listener));
    return { remove: async () => void added.delete(listener) };
  };
  /** As between processes, neither side sees what the other later changes. */
  const method = (name: string, behaviour: Behaviour) => async (input: unknown) => {
    const passed = structuredClone(input) as never;
    calls.push({ name, input: passed });
    const answer = await (answers.has(name) ? answers.get(name) : behaviour(passed));
    if (answer instanceof Error) throw answer;
    return structuredClone(answer);
  };
  const plugins = Object.fromEntries(
    Object.entries(behaviours).map(([plugin, methods]) => [
      plugin,
      {
        addListener: addListener(plugin),
        ...Object.fromEntries(
          Object.entries(methods).map(([name, behaviour]) => [
            name,
            method(`${plugin}.${name}`, behaviour),
          ]),
        ),
      },
    ]),
  );

  return {
    calls,
    plugins,
    inputsOf: (name) => calls.filter((call) => call.name === name).map((call) => call.input),
    answer: (name, answer) => void answers.set(name, answer),
    emit: (plugin, event, detail) =>
      listeners.get(`${plugin}.${event}`)?.forEach((listener) => listener(detail)),
  };
}

/** Simulates a plugin method: receives the client's input, and returns the host's answer or throws. */
export type Behaviour = (input: never) => unknown;
export type Behaviours = Record<string, Record<string, Behaviour>>;

interface HostCall {
  /** Plugin and method, such as "Permissions.check". */
  name: string;
  input: unknown;
}

/** Lets a test control a simulated host: read its calls, set its answers and fire its events. */
export interface HostDouble {
  calls: HostCall[];
  /** Returns the inputs of all calls of one method, oldest first. */
  inputsOf(name: string): unknown[];
  /** Sets the answer of a method. With an error, the method fails. With a promise, the caller has to wait. */
  answer(name: string, answer: unknown): void;
  emit(plugin: string, event: string, detail?: unknown): void;
  /** Plugins by name, as in the host's global object. */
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
  /** A real host runs in another process and shares no objects with the page, so copy the input and the answer. */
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

interface TraceEvent {
  name: string;
  /** "X" for what lasts. */
  ph: string;
  pid: number;
  tid: number;
  /** When it began, and how long it took, in microseconds. */
  ts: number;
  dur?: number;
  /** In microseconds of processor time. */
  tdur?: number;
  args: { name?: string };
}

const eventsOf = (trace: Buffer) =>
  (JSON.parse(trace.toString()) as { traceEvents: TraceEvent[] }).traceEvents;

/** What the page's own thread worked at, one task after the other. */
function tasksOf(events: TraceEvent[]): TraceEvent[] {
  const threadOf = ({ pid, tid }: TraceEvent) => `${pid} ${tid}`;
  const pages = events.filter(
    ({ name, args }) => name === 'thread_name' && args.name === 'CrRendererMain',
  );
  const threads = new Set(pages.map(threadOf));
  return events.filter((event) => event.name.endsWith('::RunTask') && threads.has(threadOf(event)));
}

/** How long the page's own thread worked at a stretch, in milliseconds of processor time. */
export const tasksIn = (trace: Buffer): number[] =>
  tasksOf(eventsOf(trace)).map(({ tdur = 0 }) => tdur / 1000);

/** How long the page's own thread worked from each frame to the next, in milliseconds of processor time. */
export function workOfFrames(trace: Buffer): number[] {
  const events = eventsOf(trace).toSorted((one, other) => one.ts - other.ts);
  const begun = events.filter(({ name, ph }) => name === 'ProxyMain::BeginMainFrame' && ph === 'X');
  const frames: number[] = [];
  for (const { ts, dur = 0, tdur = 0 } of tasksOf(events)) {
    const next = begun[frames.length]?.ts ?? Infinity;
    if (next < ts + dur) frames.push(0);
    if (frames.length > 0) frames[frames.length - 1]! += tdur / 1000;
  }
  return frames;
}

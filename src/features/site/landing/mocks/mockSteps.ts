/** Adds a point to the summary. `source` is the index of the transcript line from which the point was made. */
export interface MockNodeStep {
  kind: 'node';
  section: number;
  index: number;
  source: number;
}

/** A change in a scene. `at` is its time in seconds since the scene began. */
export type MockStep = { at: number } & (
  | { kind: 'root' | 'wrap' | 'recap' }
  | { kind: 'line'; index: number }
  | { kind: 'section'; section: number }
  | MockNodeStep
);

export interface MockViewState {
  root: boolean;
  /** The numbers of visible lines and sections. `nodes` contains the number of visible points in each section. */
  lines: number;
  sections: number;
  nodes: number[];
  /** The point that was added last. */
  active?: { section: number; index: number };
  wrapped: boolean;
  recap: boolean;
}

/** Returns what a scene shows after its first `count` steps. */
export function mockTimelineState(count: number, steps: readonly MockStep[]): MockViewState {
  const sectionCount = steps.filter(({ kind }) => kind === 'section').length;
  const state: MockViewState = {
    root: false,
    lines: 0,
    sections: 0,
    nodes: Array.from({ length: sectionCount }, () => 0),
    wrapped: false,
    recap: false,
  };
  for (const step of steps.slice(0, Math.max(0, count))) {
    switch (step.kind) {
      case 'root':
        state.root = true;
        break;
      case 'line':
        state.lines = Math.max(state.lines, step.index + 1);
        break;
      case 'section':
        state.sections = Math.max(state.sections, step.section + 1);
        break;
      case 'node': {
        const { section, index } = step;
        state.nodes[section] = Math.max(state.nodes[section] ?? 0, index + 1);
        state.active = { section, index };
        break;
      }
      case 'wrap':
        state.wrapped = true;
        state.active = undefined;
        break;
      case 'recap':
        state.recap = true;
    }
  }
  return state;
}

export const liveSummarySteps: readonly MockStep[] = [
  { at: 0, kind: 'root' },
  { at: 0.55, kind: 'line', index: 0 },
  { at: 1.35, kind: 'section', section: 0 },
  { at: 1.95, kind: 'node', section: 0, index: 0, source: 0 },
  { at: 3.05, kind: 'line', index: 1 },
  { at: 3.85, kind: 'section', section: 1 },
  { at: 4.45, kind: 'node', section: 1, index: 0, source: 1 },
  { at: 5.55, kind: 'line', index: 2 },
  { at: 6.35, kind: 'section', section: 2 },
  { at: 6.95, kind: 'node', section: 2, index: 0, source: 1 },
  { at: 8.45, kind: 'wrap' },
  { at: 9.35, kind: 'recap' },
];

export const conferenceSteps: readonly MockStep[] = [
  { at: 0, kind: 'root' },
  { at: 0.55, kind: 'line', index: 0 },
  { at: 1.35, kind: 'section', section: 0 },
  { at: 1.95, kind: 'node', section: 0, index: 0, source: 0 },
  { at: 3.45, kind: 'line', index: 1 },
  { at: 4.25, kind: 'node', section: 0, index: 1, source: 1 },
  { at: 5.75, kind: 'line', index: 2 },
  { at: 6.55, kind: 'section', section: 1 },
  { at: 7.15, kind: 'node', section: 1, index: 0, source: 2 },
  { at: 8.65, kind: 'line', index: 3 },
  { at: 9.45, kind: 'node', section: 1, index: 1, source: 3 },
];

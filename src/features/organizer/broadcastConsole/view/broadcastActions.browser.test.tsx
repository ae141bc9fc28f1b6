/*
 * Renders the recording card in a browser and tests what the user would see there. The main test
 * measures the buttons in many states and compares their places across all of them, so that a
 * second click at the same spot can't end a broadcast that the first one started. The real styles
 * are imported, because the places depend on them.
 */
import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { setLanguage } from '#i18n/languages.ts';
import { testTarget } from '#models/conferences/testTarget.ts';
import '#ui/styles/styles.css';
import { BroadcastRecordingControl } from './BroadcastRecordingControl.tsx';
import { broadcastView } from './broadcastView.ts';
import type { BroadcastWorkspaceProps } from './workspaceProps.ts';

/**
 * With a broadcast id, an idle session counts as one that was already on air, which brings up
 * other buttons than `testTarget` alone.
 */
const target = { ...testTarget, broadcast_id: 3 };
const [stopped, phase] = [true, 'recording'] as const;

type State = Parameters<typeof broadcastView>[0] &
  Pick<BroadcastWorkspaceProps, 'phase'> &
  Partial<BroadcastWorkspaceProps>;

/**
 * Covers states with start, resume and end buttons, as well as the busy ones in between. A state
 * that shows new buttons belongs in this list, or its layout isn't compared.
 */
const states: State[] = [
  { phase: 'idle', target: testTarget },
  { phase: 'idle', target },
  { phase: 'idle', target, sentElsewhere: true },
  { phase: 'idle', target, busy: 'preparing' },
  { phase, target },
  { phase, target, conferenceAttachStatus: 'failed' },
  { phase: 'paused', target },
  { phase, target, busy: 'completing' },
  { phase: 'idle', target, stopped },
];

function renderCard(state: State, width?: number): Element {
  // The state serves as both arguments. The view derived from it comes last in the props, so that
  // nothing in the state can replace it.
  const broadcast = broadcastView(state, state);
  const actions = { onPauseRecording() {}, onResumeRecording() {} };
  const props = { ...actions, ...state, broadcast };
  return renderElement(
    <div style={{ width }}>
      <BroadcastRecordingControl {...(props as unknown as BroadcastWorkspaceProps)} />
    </div>,
  );
}

/** Returns the right edge of the start buttons and the left edge of the end button. */
function edgesOf(state: State, width: number): [number, number] {
  const card = renderCard(state, width);
  // Buttons are found by their icons, because their labels change with the language.
  const placesOf = (icons: string) =>
    [...card.querySelectorAll(`button:has(${icons})`)].map((each) => each.getBoundingClientRect());
  // A state without a start button gives 0, and one without an end button gives the full width.
  // Neither value can affect the comparison of all states.
  return [
    Math.max(0, ...placesOf('.lucide-radio, .lucide-play').map(({ right }) => right)),
    Math.min(width, ...placesOf('.lucide-square').map(({ left }) => left)),
  ];
}

test.each(['en', 'zh', 'fr'] as const)(
  'no end button appears at the place of a start button in any state (%s)',
  async (language) => {
    await setLanguage(language);
    for (const width of [358, 640]) {
      const edges = states.map((state) => edgesOf(state, width));
      // Takes the extremes over all states instead of comparing within one. If start buttons reach
      // up to 210 in one state and the end button begins at 300 in another, the test passes; if it
      // begins at 200, it fails.
      const beginnings = Math.max(...edges.map(([right]) => right));
      const ends = Math.min(...edges.map(([, left]) => left));
      // Fails if no start button was found at all, in which case the comparison below would prove
      // nothing.
      expect(beginnings, `${width}`).toBeGreaterThan(0);
      expect(ends, `${width}`).toBeGreaterThan(beginnings);
    }
  },
);

test('does not say that the earlier broadcast has ended while the next one is starting', async () => {
  await setLanguage('en');
  // `stopped` stems from the earlier broadcast and 'preparing' from the next one, so both texts
  // compete here.
  const card = renderCard({ phase: 'idle', target, stopped, busy: 'preparing' });
  // The description is the first `output` in the card, ahead of the saving note and the progress.
  expect(card.querySelector('output')).toHaveTextContent('Connecting to the audience…');
});

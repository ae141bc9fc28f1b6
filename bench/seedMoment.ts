/*
 * Fills one moment with as much transcript and summary as the caller asks for. The conversation
 * comes first, because the summary is saved under its run id and its statements cite its segments.
 * The statements are then split over four sections, each with its own shape of item.
 */
import { State } from '../service/core/state.ts';
import { openCollections } from '../service/collections.ts';
import { accountsOf } from '../service/signin/accounts.ts';
import { saveSummary } from '../service/summary/results.ts';
import { section, sourceOf } from '../service/summary/section.ts';
import { seedConversation } from './seedConversation.ts';

const sentence = 'Everybody agreed to look at the numbers again before the next meeting.';

interface About {
  title: string;
  lines: number;
  /** The number of items in the summary. */
  items: number;
}

/** Adds a moment with its transcript and summary to the sample account. The service must not be running. */
export function seedMoment(folder: string, { title, lines, items }: About): void {
  const state = new State(folder);
  const collections = openCollections(state);
  // Takes the first account, so the folder must already have one.
  const { id: uid } = accountsOf(state).all()[0]!;
  const { runId, segments } = seedConversation(state, collections, uid, {
    title,
    lines: Array.from({ length: lines }, (_, line) => ({
      text: `${sentence} ${line}`,
      speaker: { speakerId: `${line % 4}`, displayName: `Person ${line % 4}` },
    })),
  });
  // The sources go round the transcript: with 50 lines, statement 53 cites segment 3. There must
  // be at least one line as soon as there are items.
  const statements = Array.from({ length: items }, (_, item) => ({
    title: `Statement ${item}`,
    content: sentence,
    sources: [sourceOf(segments[item % lines]!)],
  }));
  // This may be a fraction, because `slice` cuts its bounds down to whole numbers. Ten items give
  // bounds of 0, 2, 5, 7 and 10, so the parts have 2, 3, 2 and 3 items, and none is lost or
  // repeated.
  const quarter = items / 4;
  const part = (index: number) => statements.slice(index * quarter, (index + 1) * quarter);

  saveSummary(collections, uid, runId, {
    title,
    language: 'en',
    sections: [
      section('Topics', 'topicsTemplate', {
        topics: part(0).map(({ content, ...topic }) => ({ ...topic, summary: content })),
      }),
      section('Decisions', 'decisionsTemplate', { decisions: part(1) }),
      section('Tasks', 'todoTemplate', {
        tasks: part(2).map((task) => ({ ...task, taskId: task.title })),
      }),
      section('Notes', 'fullContentTemplate', {
        sections: [
          {
            title: 'Notes',
            items: part(3).map(({ content: text, sources }) => ({ text, sources })),
          },
        ],
      }),
    ],
  });
  state.close();
}

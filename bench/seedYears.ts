/*
 * Fills a data folder with a long history for one account. Starting and closing the service once
 * prepares the folder, so that an account exists when the state is opened directly. Conversations
 * and threads are then written in batches, and the index of moments is brought up to date at the
 * end, when all of them are stored.
 */
import { timestampFromMs } from '@bufbuild/protobuf/wkt';
import { SpeakerSubject } from '#schema/agent/summary/v1/speaker_pb.ts';
import { openThread, addMessage } from '../service/assistant/threads.ts';
import { State } from '../service/core/state.ts';
import { MomentIndex } from '../service/moments/momentIndex.ts';
import { startService } from '../service/service.ts';
import { openCollections } from '../service/collections.ts';
import { accountsOf } from '../service/signin/accounts.ts';
import { seedConversation } from './seedConversation.ts';

const linesEach = 200;
/**
 * Three conversations a day, so a count of 1,095 covers a year.
 */
const hoursBetween = 8;
const atOnce = 100;
const words =
  'about after again always autumn because before better bridge budget button chair city clay colour corner country customer decision design door early evening everybody example family first floor friend garden glaze group hand harbour house idea kitchen lathe letter little market meeting minute money morning music never number office often paper people picture place plan question river room school shelf shop small someone spring station street summer table teacher thing together tomorrow tools towards train travel village wall water weather week window winter wood work workshop world year'.split(
    ' ',
  );

/** Returns a sentence of random words, always the same for the same number. */
const sentence = (number: number) =>
  Array.from(
    { length: 12 },
    (_, place) => words[(number * 31 + place * place * 7 + number * place) % words.length],
  ).join(' ');

/**
 * Creates a data folder in which the sample account has many conversations and threads, one of each every eight hours
 * until now.
 */
export async function seedYears(folder: string, count: number) {
  // The service has to be closed again before `State` opens the same folder. Port 0 lets the
  // system pick a free port.
  await (await startService({ data: folder, port: 0 })).close();
  const state = new State(folder);
  const collections = openCollections(state);
  const { id: uid } = accountsOf(state).all()[0]!;

  // Number 0 is the newest conversation, and higher numbers lie further back: number 3 is a day
  // old. Its lines use the sentence numbers from 600 to 799, so no two conversations share a
  // sentence number.
  function addTalk(number: number) {
    const lines = Array.from({ length: linesEach }, (_, line) => ({
      // The benchmark searches for this word, which only the newest conversations contain.
      text: sentence(number * linesEach + line) + (number < 10 ? ' lighthouse' : ''),
      speaker: {
        speakerId: `speaker-${line % 2}`,
        displayName: line % 2 ? 'Ruth Baker' : 'Sam',
        subject: line % 2 ? SpeakerSubject.OTHER : SpeakerSubject.SELF,
      },
    }));
    const at = timestampFromMs(Date.now() - number * hoursBetween * 60 * 60 * 1000);
    seedConversation(state, collections, uid, { title: `Talk ${number}`, at, lines });
    const { sessionId } = openThread(state, uid, { title: `Question ${number}` });
    addMessage(state, uid, sessionId, { content: sentence(number) });
  }

  // Each call of `transact` covers a whole batch, so the work is grouped by 100 conversations
  // instead of by single records. The count works in full batches: 250 leads to three of them.
  for (let first = 0; first < count; first += atOnce)
    state.transact(() => {
      for (let number = first; number < first + atOnce; number += 1) addTalk(number);
    });
  // The index is built on the open state, so the update must have finished and the index must be
  // closed before the state closes.
  const index = new MomentIndex(state, collections);
  await index.update();
  index.close();
  state.close();
}

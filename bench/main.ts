import type { Browser } from '@playwright/test';
import { measureAnswer } from './answer.ts';
import { measureBattery } from './battery.ts';
import { measureBroadcast } from './broadcast.ts';
import { measureConferenceSession } from './conferenceSession.ts';
import { measureEditor } from './editor.ts';
import { measureFirstPages } from './firstPages.ts';
import { launchBrowser } from './launchBrowser.ts';
import { measureLists } from './lists.ts';
import { measureLiveSession } from './live.ts';
import { measureLongConversation } from './longConversation.ts';
import { measureLongRecording } from './longRecording.ts';
import { type Measurement, meetsGoal } from './measure.ts';
import { measureMoment } from './moment.ts';
import { measureProjectFolder } from './projectFolder.ts';
import { measurePeople } from './people.ts';
import { measureProfilePage } from './profilePage.ts';
import { measureRecordingStart } from './recordingStart.ts';
import { measureRequests } from './requests.ts';
import { measureSharedMoment } from './sharedMoment.ts';
import { measureStartUp } from './startUp.ts';
import { measureSummaryWait } from './summaryWait.ts';
import { measureThread } from './chatThread.ts';
import { measureUpload } from './upload.ts';
import { measureYears } from './years.ts';

/** `npm run bench -- --short` records for only three minutes. Use it while you work on the recorder. */
const recordedMinutes = process.argv.includes('--short') ? 3 : 10;

const measures: ((browser: Browser) => Promise<Measurement[]>)[] = [
  measureStartUp,
  measureFirstPages,
  measureSharedMoment,
  measureConferenceSession,
  measureLists,
  measureMoment,
  measureThread,
  measurePeople,
  measureProfilePage,
  measureYears,
  measureEditor,
  measureLiveSession,
  measureAnswer,
  measureRecordingStart,
  measureSummaryWait,
  measureUpload,
  measureBroadcast,
  measureProjectFolder,
  measureRequests,
  measureLongConversation,
  () => measureBattery(recordedMinutes),
  (browser) => measureLongRecording(browser, recordedMinutes),
];

let missed = 0;
const browser = await launchBrowser();
try {
  for (const measure of measures) {
    for (const { what, value, goal } of await measure(browser)) {
      const isMet = meetsGoal({ value, goal });
      if (!isMet) missed += 1;
      console.log(`${isMet ? ' ' : '✗'} ${what.padEnd(80)} ${value.padStart(8)}   goal: ${goal}`);
    }
  }
} finally {
  await browser.close();
}
console.log(`\n${missed} missed`);
process.exitCode = missed > 0 ? 1 : 0;

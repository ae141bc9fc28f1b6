import { useMomentStore } from '#features/moments/momentStore.ts';
import { t } from '#i18n/texts.ts';
import { prefillDraft } from '../composer/prefillDraft.ts';
import type { QuickStart } from '../list/quickStarts.ts';
import type { ChatWorkspace } from '../workspace.ts';
import type { Moment } from '#models/moments/moment.ts';

const timeOf = ({ occurred_at, created_at }: Moment): number =>
  Date.parse(occurred_at || created_at || '') || -Infinity;

/** The newest conversation whose words the service has. One that is still being summed up is refused when it is sent. */
const latestConversation = (moments: readonly Moment[]): Moment | undefined =>
  moments
    .filter(({ type, status }) => type === 'conversation' && /^(done|processing)$/.test(status))
    .toSorted((one, other) => timeOf(other) - timeOf(one))
    .find((moment) => timeOf(moment) > -Infinity);

/** Does what the user has chosen to begin with. */
export function runQuickStart(workspace: ChatWorkspace, { key, kind }: QuickStart): void {
  const { submit } = workspace.sending;
  const latest =
    kind === 'latestMeeting' ? latestConversation(useMomentStore.getState().moments) : undefined;
  const prompt = t(`assistant.quickStart.${key}Prompt`);
  if (kind === 'template') prefillDraft(workspace, prompt);
  else if (latest)
    void submit(t(`assistant.quickStart.${key as MeetingQuickStart}MeetingPrompt`), {
      moments: [latest],
    });
  else void submit(prompt);
}

type MeetingQuickStart = 'followUp' | 'slides' | 'todos' | 'feishu';

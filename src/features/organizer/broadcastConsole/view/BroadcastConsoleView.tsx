/*
 * Turns the console's model into one of three screens. The model is first converted into the props
 * of the workspace. If that yields nothing, the page shows placeholders while the model is
 * loading, and otherwise the refusal with a way to reload. With a workspace, the session is drawn
 * inside a provider for speaker corrections, which is told whose recording the transcript on
 * screen belongs to.
 */
import { ConferenceShell } from '#features/conference/frame/ConferenceShell.tsx';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { useMediaQuery } from '#ui/environment/mediaQuery.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { usePageTitle } from '#ui/page/usePageTitle.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { BroadcastEntryError } from '../loadEntry.ts';
import type { BroadcastConsoleModel } from '../useConferenceBroadcastConsole.ts';
import { BroadcastSpeakerCorrection } from './BroadcastSpeakerCorrection.tsx';
import { buildBroadcastWorkspaceModel } from './buildBroadcastWorkspaceModel.tsx';
import { ConferenceBroadcastWorkspace } from './ConferenceBroadcastWorkspace.tsx';

/** Explains why the session can't be broadcast. The message of a `BroadcastEntryError` needs no further cause. */
const Refusal = ({ refusal, reload }: BroadcastConsoleModel) => (
  <LoadFailedView
    message={errorMessage(refusal)}
    cause={refusal instanceof BroadcastEntryError ? undefined : refusal}
    onRetry={reload}
  />
);

/** Shows the console of a session, a loading state, or the reason why the session can't be broadcast. */
export function BroadcastConsoleView({ model }: { model: BroadcastConsoleModel }) {
  // The hooks stand above the early return, because React needs the same hooks in the same order
  // in each render, with or without a workspace. From 64rem, which is 1024px at a font size of
  // 16px, the shell no longer scrolls as a whole.
  const hasColumns = useMediaQuery('(min-width: 64rem)');
  const workspace = buildBroadcastWorkspaceModel(model);
  usePageTitle(model.target?.session_title);
  if (!workspace) {
    return (
      <ConferenceShell>
        <PageFrame width="wide">
          {model.loading ? (
            <>
              <Skeleton className="h-24" />
              <Skeleton className="h-96" />
            </>
          ) : (
            <Refusal {...model} />
          )}
        </PageFrame>
      </ConferenceShell>
    );
  }
  const { conference_id, conference_name } = workspace.target;
  // A remote live state takes precedence over the recorder: the run then comes from that state and
  // the moment is left out, so that a correction isn't tied to this device's own recording.
  const { remoteLiveState, recorder } = model;
  return (
    <BroadcastSpeakerCorrection
      conferenceId={conference_id}
      momentId={remoteLiveState ? undefined : recorder.activeMomentId}
      runId={remoteLiveState ? remoteLiveState.runId : recorder.activeSummaryRunId}
    >
      <ConferenceShell sessionWorkspace scrollsAsWhole={!hasColumns} kicker={conference_name}>
        <ConferenceBroadcastWorkspace {...workspace} />
        {model.question}
      </ConferenceShell>
    </BroadcastSpeakerCorrection>
  );
}

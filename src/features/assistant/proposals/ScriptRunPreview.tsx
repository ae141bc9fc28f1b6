/*
 * Shows the script command built from the arguments, with its time limit below. The extra note
 * appears only while the user can still decide.
 */
import { useTranslation } from '#i18n/texts.ts';
import type { ProfileChatToolProposal } from '../chat/records.ts';
import { scriptCommand } from './scriptCommand.ts';

const defaultTimeoutSec = 120;

/** Shows the command that would run on the user's computer. */
export function ScriptRunPreview({ proposal }: { proposal: ProfileChatToolProposal }) {
  const { t } = useTranslation();
  const { arguments: values, status } = proposal;
  // Only a number counts as a limit. A missing value, or a string such as "300", shows the default
  // of 120.
  const count = typeof values.timeout_sec === 'number' ? values.timeout_sec : defaultTimeoutSec;
  return (
    <>
      <pre className="max-h-80 overflow-auto rounded-md bg-surface px-3 py-2.5 font-mono text-xs leading-5 whitespace-pre-wrap wrap-anywhere">
        {scriptCommand(values)}
      </pre>
      <p className="text-xs text-muted">{t('proposalPreview.scriptRun.timeout', { count })}</p>
      {status === 'pending' && (
        <p className="text-xs text-muted">{t('proposalPreview.scriptRun.note')}</p>
      )}
    </>
  );
}

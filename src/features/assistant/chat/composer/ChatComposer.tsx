import type { DragEvent } from 'react';
import { ChatInputLimitHint } from '#ui/form/ChatInputLimitHint.tsx';
import { CHAT_INPUT_LIMIT } from '#ui/form/chatInputLimit.ts';
import { useProjectName } from '../threads/useProjectName.ts';
import type { ChatWorkspace } from '../workspace.ts';
import { ComposerChips } from './ComposerChips.tsx';
import { ComposerPanels } from './ComposerPanels.tsx';
import { ComposerTools } from './ComposerTools.tsx';
import { DictateButton } from './DictateButton.tsx';
import { DraftInput } from './DraftInput.tsx';
import { ExecutionModeMenu } from './ExecutionModeMenu.tsx';
import { SendButton } from './SendButton.tsx';
import { useComposer } from './useComposer.ts';

/** From here on the user of a thread sees how much room is left. */
const countedFrom = Math.floor(CHAT_INPUT_LIMIT * 0.8);

/** Where the user puts the next message together. */
export function ChatComposer({ workspace }: { workspace: ChatWorkspace }) {
  const composer = useComposer(workspace);
  const projectName = useProjectName(workspace.place.projectId);
  const { inThread } = composer;
  const isCounted = !inThread || composer.length >= countedFrom;
  /** Elsewhere on the page the browser would open the file. */
  function takeFiles(event: DragEvent): void {
    if (!event.dataTransfer.types.includes('Files')) return;
    event.preventDefault();
    if (event.type === 'drop') composer.addAttachments(event.dataTransfer.files);
  }
  return (
    // oxlint-disable-next-line jsx-a11y/no-static-element-interactions -- files may fall anywhere on it
    <div className="vl-chat-composer" onDragOver={takeFiles} onDrop={takeFiles}>
      <div className="vl-chat-composer__box">
        <ComposerPanels composer={composer} />
        <ComposerChips composer={composer} projectName={inThread ? projectName : undefined} />
        <DraftInput composer={composer} counted={isCounted} />
        <div className="vl-chat-composer__tools">
          <ComposerTools composer={composer} />
          <span className="flex-1" />
          <DictateButton composer={composer} />
          <ExecutionModeMenu
            value={composer.executionMode}
            disabled={composer.modeLocked}
            onChange={composer.setExecutionMode}
          />
          <SendButton composer={composer} />
        </div>
      </div>
      {isCounted && <ChatInputLimitHint id={`${composer.id}-limit`} count={composer.length} />}
    </div>
  );
}

import type { DragEvent } from 'react';
import { VoiceDictationButton } from '#features/dictation/VoiceDictationButton.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { CHAT_INPUT_LIMIT } from '#ui/form/chatInputLimit.ts';
import { ChatInputLimitHint } from '#ui/form/ChatInputLimitHint.tsx';
import { ArrowUpIcon, SquareIcon } from '#ui/icons/icons.ts';
import { useLasting } from '#ui/status/useLasting.ts';
import { formatShortcut } from '../shortcuts.ts';
import type { ChatWorkspace } from '../workspace.ts';
import { ComposerChips } from './ComposerChips.tsx';
import { ComposerPanels } from './ComposerPanels.tsx';
import { ComposerTools } from './ComposerTools.tsx';
import { setDraft, writeOn } from './draftField.ts';
import { DraftInput } from './DraftInput.tsx';
import { ModeMenu } from './ModeMenu.tsx';
import { type Composer, useComposer } from './useComposer.ts';

/** Lets the user dictate the next message. */
const DictateButton = ({ composer }: { composer: Composer }) => (
  <VoiceDictationButton
    scene="query"
    value={composer.draft}
    disabled={composer.busy}
    inputRef={composer.field}
    onStatusChange={composer.setDictation}
    onChange={(text, caret) => {
      composer.mentions.close();
      setDraft(text);
      if (document.activeElement === composer.field.current) writeOn(composer.field.current, caret);
    }}
  />
);

/** Sends the message, or stops the answer while the assistant is working. */
function SendButton({ composer }: { composer: Composer }) {
  const { t } = useTranslation();
  const look = 'rounded-full';
  // Keep the button disabled for a moment after an answer. Otherwise, a late click on "Stop" would send an unfinished
  // message.
  const isSettled = useLasting(!composer.busy);
  const stop = t('ui2.threadView.composer.stop');
  // Mention the shortcut only in a workspace thread, because it works only there.
  const hint = composer.place.kind === 'thread' ? `${stop} (${formatShortcut('Mod+.')})` : stop;
  return composer.busy ? (
    <Button
      size="icon-sm"
      className={look}
      aria-label={t('chat.stopGenerating')}
      tooltip={hint}
      onClick={composer.sending.stop}
    >
      <SquareIcon size={12} fill="currentColor" />
    </Button>
  ) : (
    <Button
      size="icon-sm"
      // Make the button look disabled, but let the user click it. The click shows a hint that the message needs text.
      className={cn(look, composer.lacksWords && 'opacity-45')}
      aria-label={t('common.send')}
      disabled={!composer.canSend || !isSettled}
      onClick={() => void composer.sending.submit(composer.draft)}
    >
      <ArrowUpIcon size={18} />
    </Button>
  );
}

/** The length from which a workspace thread shows the character count. */
const countedFrom = Math.floor(CHAT_INPUT_LIMIT * 0.8);

/** Shows the text field for the next message, with its attachments and buttons. */
export function ChatComposer({ workspace }: { workspace: ChatWorkspace }) {
  const composer = useComposer(workspace);
  const isCounted = workspace.place.kind !== 'thread' || composer.length >= countedFrom;
  /** Attaches dropped files. Without this handler, the browser would open them. */
  function takeFiles(event: DragEvent): void {
    if (!event.dataTransfer.types.includes('Files')) return;
    event.preventDefault();
    if (event.type === 'drop') composer.addAttachments(event.dataTransfer.files);
  }
  return (
    <div className="vl-chat-composer" onDragOver={takeFiles} onDrop={takeFiles}>
      <div className="vl-chat-composer__box">
        <ComposerPanels composer={composer} />
        <ComposerChips workspace={workspace} />
        <DraftInput composer={composer} counted={isCounted} />
        <div className="vl-chat-composer__tools">
          <ComposerTools composer={composer} />
          <span className="flex-1" />
          <DictateButton composer={composer} />
          <ModeMenu />
          <SendButton composer={composer} />
        </div>
      </div>
      {isCounted && <ChatInputLimitHint id={`${composer.id}-limit`} count={composer.length} />}
    </div>
  );
}

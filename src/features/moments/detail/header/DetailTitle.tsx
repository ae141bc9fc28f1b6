/*
 * Picks one of four renderings for the title: a skeleton until the detail is there, the editor
 * while `editingTitle` is set, plain text for a read-only moment, and otherwise a button that
 * starts editing. The components hold no state of their own. Clicking, typing, saving and
 * cancelling all call functions of `workspace.title`, and its changed values decide what the next
 * render shows.
 */
import type { KeyboardEvent } from 'react';
import { isJapanese } from '#i18n/hanFonts.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useNativeBackAction } from '#routing/nativeBack.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { isComposing } from '#ui/environment/isComposing.ts';
import { WandSparklesIcon } from '#ui/icons/icons.ts';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import type { MomentWorkspace } from '../useMomentWorkspace.ts';
import { detailHeaderTitle } from './detailHeaderTitle.ts';

interface DetailTitleProps {
  workspace: MomentWorkspace;
}

function TitleEditor({ workspace }: DetailTitleProps) {
  const { t } = useTranslation();
  const { titleDraft, setTitleDraft, handleSaveTitle, cancel, aiTitle } = workspace.title;
  // The editor is mounted only while the title is being edited, so the back action needs no
  // further condition.
  useNativeBackAction(true, cancel);
  function handleKey(event: KeyboardEvent) {
    const { key, nativeEvent } = event;
    // While an input method is composing, Enter and Escape belong to it. Without this check,
    // confirming a Japanese word with Enter would save a half-written title.
    if (isComposing(nativeEvent)) return;
    if (key === 'Escape') cancel();
    if (key !== 'Enter') return;
    // Saving moves the focus to the title button. Prevent the Enter key from clicking that button.
    event.preventDefault();
    void handleSaveTitle();
  }
  return (
    <div className="flex flex-1 flex-wrap items-center gap-2 max-md:basis-full">
      <input
        autoFocus
        className="vl-input min-w-0 basis-full py-1 text-lg font-semibold"
        aria-label={t('detail.editTitleHint')}
        value={titleDraft}
        onChange={(event) => setTitleDraft(event.currentTarget.value)}
        onKeyDown={handleKey}
      />
      {aiTitle && (
        <Button variant="ghost" size="sm" tooltip={aiTitle} onClick={() => setTitleDraft(aiTitle)}>
          <WandSparklesIcon size={16} />
          {t('detail.useAiTitle')}
        </Button>
      )}
      <div className="flex gap-2">
        <Button
          size="sm"
          loading={workspace.title.isSavingTitle}
          onClick={() => void handleSaveTitle()}
        >
          {t('common.save')}
        </Button>
        <Button variant="ghost" size="sm" onClick={cancel}>
          {t('common.cancel')}
        </Button>
      </div>
    </div>
  );
}

/** Shows the title of a moment. A click opens the editor. */
export function DetailTitle({ workspace }: DetailTitleProps) {
  const { t } = useTranslation();
  if (!workspace.detail) {
    return (
      <output aria-label={t('common.loading')}>
        <Skeleton className="inline-block h-6 w-56" />
      </output>
    );
  }
  if (workspace.title.editingTitle) return <TitleEditor workspace={workspace} />;
  // `||` also replaces an empty string, which `??` would let through. The button thus keeps
  // something visible to click.
  const title = detailHeaderTitle(workspace) || '…';
  // The check looks at the title itself, so a Japanese title gets its class in whatever language
  // the interface is shown.
  const look = cn('line-clamp-2 wrap-anywhere', isJapanese(title) && 'vl-japanese');
  if (workspace.readOnly) return <span className={look}>{title}</span>;
  return (
    <button
      type="button"
      data-tooltip={t('detail.editTitleHint')}
      className={cn(
        look,
        'max-w-full rounded-sm text-left align-top transition-colors hover:text-accent-dark',
      )}
      onClick={workspace.title.startEditTitle}
    >
      {title}
    </button>
  );
}

/*
 * Edits a draft copy of the title in local state and reports the result at most once, through
 * either onCommit or onCancel. Enter and leaving the field submit the normalized draft, Escape
 * cancels, and all three paths meet in finish.
 */
import { type KeyboardEvent, useRef, useState } from 'react';
import { normalizeName } from '#base/normalizeName.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { hasLeftField } from '#ui/environment/hasLeftField.ts';
import { isComposing } from '#ui/environment/isComposing.ts';
import { selectText } from '#ui/environment/selectText.ts';
import { maxThreadTitleLength } from './maxThreadTitleLength.ts';

interface ThreadTitleInputProps {
  title: string;
  className?: string;
  onCommit: (title: string) => void;
  onCancel: () => void;
}

/** Lets the user edit the title of a thread in place. Leaving the field saves the title. */
export function ThreadTitleInput({ title, className, onCommit, onCancel }: ThreadTitleInputProps) {
  const { t } = useTranslation();
  const [text, setText] = useState(title);
  // Enter or Escape may make the parent remove the field, and a blur after that must not report a
  // second result. A ref changes at once, without waiting for a render.
  const finished = useRef(false);

  function finish(newTitle: string) {
    if (finished.current) return;
    finished.current = true;
    // An empty or unchanged title counts as a cancel.
    if (newTitle && newTitle !== title) onCommit(newTitle);
    else onCancel();
  }

  function finishByKey(event: KeyboardEvent) {
    // During text composition, Enter may only confirm a candidate.
    if (isComposing(event.nativeEvent)) return;
    if (event.key === 'Enter') {
      event.preventDefault();
      finish(normalizeName(text));
    } else if (event.key === 'Escape') {
      event.stopPropagation();
      finish('');
    }
  }

  return (
    <input
      ref={selectText}
      data-own-escape=""
      className={cn('vl-input', className)}
      value={text}
      maxLength={maxThreadTitleLength}
      aria-label={t('ui2.threadView.manage.renameLabel')}
      title={t('ui2.threadView.manage.renameHint')}
      onChange={(event) => setText(event.target.value)}
      onKeyDown={finishByKey}
      onBlur={(event) => hasLeftField(event) && finish(normalizeName(text))}
    />
  );
}

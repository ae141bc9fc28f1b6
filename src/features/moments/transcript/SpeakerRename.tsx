import { type FormEvent, type KeyboardEvent, useId, useRef, useState } from 'react';
import { normalizeName } from '#base/normalizeName.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { useUnsavedText } from '#ui/saving/useUnsavedText.ts';

interface SpeakerRenameProps {
  name: string;
  /** Resolves to whether the name was saved. */
  onRename: (name: string) => Promise<boolean>;
  /** `hasFocus` is false if the user has gone on to something else while the name was being saved. */
  onClose: (hasFocus: boolean) => void;
}

/** Form for renaming a speaker, shown in place of the name. */
export function SpeakerRename({ name, onRename, onClose }: SpeakerRenameProps) {
  const { t } = useTranslation();
  const hint = useId();
  const form = useRef<HTMLFormElement>(null);
  const [draft, setDraft] = useState(name);
  const [saving, run] = useOneAtATime();

  const newName = normalizeName(draft);
  const unsavedText = useUnsavedText(newName === name ? '' : newName);
  function close() {
    const focused = document.activeElement;
    // Safari doesn't focus a button that is clicked.
    onClose(focused === document.body || Boolean(form.current?.contains(focused)));
  }
  async function submit(event: FormEvent) {
    event.preventDefault();
    if (!newName) return;
    // If saving fails, the form stays open. `onRename` has already shown the error.
    const rename = () => run(() => onRename(newName).catch(() => false));
    const isDone = newName === name || (await unsavedText.submit(() => rename().then(Boolean)));
    if (isDone) close();
  }
  function cancel() {
    unsavedText.cancel();
    close();
  }
  function closeByEscape(event: KeyboardEvent) {
    if (event.key !== 'Escape' || saving) return;
    event.stopPropagation();
    cancel();
  }
  return (
    <form
      ref={form}
      className="flex min-w-0 flex-1 flex-wrap items-center gap-1.5"
      onSubmit={(event) => void submit(event)}
    >
      <input
        // oxlint-disable-next-line jsx-a11y/no-autofocus -- the user has just asked to write here
        autoFocus
        className="vl-input min-w-28 flex-1 py-1"
        aria-label={t('speakerReview.name')}
        aria-describedby={hint}
        value={draft}
        // Use `readOnly`, because a disabled field would lose the focus.
        readOnly={saving}
        onFocus={({ currentTarget }) => currentTarget.select()}
        onChange={(event) => setDraft(event.currentTarget.value)}
        onKeyDown={closeByEscape}
      />
      <div className="flex gap-1.5">
        <Button type="submit" size="sm" disabled={!newName} loading={saving}>
          {t('common.save')}
        </Button>
        <Button variant="ghost" size="sm" disabled={saving} onClick={cancel}>
          {t('common.cancel')}
        </Button>
      </div>
      <p id={hint} className="w-full text-xs text-muted">
        {t('detail.speakerLines')}
      </p>
    </form>
  );
}

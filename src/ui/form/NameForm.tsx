import { useId, useState } from 'react';
import { normalizeName } from '#base/normalizeName.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { selectText } from '#ui/environment/selectText.ts';
import { Form } from './Form.tsx';

interface NameFormProps {
  /** The stored name, which another device may change while the form is open. */
  name: string;
  label: string;
  hint?: string;
  maxLength?: number;
  /** Whether a change is being saved that prevents saving the name. The user can still type. */
  busy?: boolean;
  /** Resolves to whether the name was saved. If not, the form stays open. */
  onSave: (name: string) => Promise<boolean>;
  onClose: () => void;
}

/** Form for changing a name, shown in place of the name. */
export function NameForm({
  name,
  label,
  hint,
  maxLength,
  busy = false,
  onSave,
  onClose,
}: NameFormProps) {
  const { t } = useTranslation();
  const hintId = useId();
  const [opened] = useState(name);
  const [text, setText] = useState(name);
  const [saving, run] = useOneAtATime();
  const newName = normalizeName(text);
  const isChangedElsewhere = name !== opened && name !== newName;

  async function save(): Promise<boolean> {
    const isSaved = newName === name || ((await run(() => onSave(newName))) ?? false);
    if (isSaved) onClose();
    return isSaved;
  }

  return (
    <Form className="flex min-w-0 flex-1 flex-wrap items-center gap-1.5" onSubmit={save}>
      <input
        ref={selectText}
        className="vl-input min-w-0 grow basis-48"
        aria-label={label}
        aria-describedby={hint && hintId}
        value={text}
        maxLength={maxLength}
        // Use `readOnly`, because a disabled field would lose the focus.
        readOnly={saving}
        onChange={({ target }) => setText(target.value)}
        onKeyDown={(event) => {
          if (event.key !== 'Escape' || saving) return;
          event.stopPropagation();
          onClose();
        }}
      />
      {isChangedElsewhere && <span className="truncate text-sm text-muted">{name}</span>}
      <div className="flex gap-1.5">
        {/* `busy` may include the save of this name. A disabled button would then lose the focus. */}
        <Button type="submit" size="sm" disabled={!newName || (busy && !saving)} loading={saving}>
          {t('common.save')}
        </Button>
        <Button variant="ghost" size="sm" disabled={saving} onClick={onClose}>
          {t('common.cancel')}
        </Button>
      </div>
      {hint && (
        <p id={hintId} className="w-full text-xs text-muted">
          {hint}
        </p>
      )}
    </Form>
  );
}

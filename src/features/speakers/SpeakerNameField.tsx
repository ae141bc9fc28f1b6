/*
 * A controlled combobox: the parent owns the name and the suggestions, while this component keeps
 * only whether the list is wanted and which option is active. Typing, focus and the arrow keys ask
 * for the list; choosing, Escape and blur close it. Focus stays in the text field throughout, so
 * the active option is announced through `aria-activedescendant` and isn't focused itself.
 */
import { type KeyboardEvent, useId, useLayoutEffect, useRef, useState } from 'react';
import { clamp } from '#base/clamp.ts';
import { useTranslation } from '#i18n/texts.ts';
import { longestSpeakerName } from '#models/speakers/speakerNames.ts';
import { cn } from '#ui/base/cn.ts';
import { isComposing } from '#ui/environment/isComposing.ts';
import { TextField } from '#ui/form/TextField.tsx';
import { useAnchoredPopover } from '#ui/geometry/useAnchoredPopover.ts';

interface SpeakerNameFieldProps {
  value: string;
  onChange: (name: string) => void;
  suggestions: string[];
  disabled: boolean;
}

/** Text field for a speaker's name, with a list of suggestions. */
export function SpeakerNameField({
  value,
  onChange,
  suggestions,
  disabled,
}: SpeakerNameFieldProps) {
  const { t } = useTranslation();
  const listId = useId();
  const [isRequested, setRequested] = useState(false);
  // Undefined means that no option is active, in which case Enter isn't handled here.
  const [activeIndex, setActiveIndex] = useState<number>();
  // Derived on each render, so a list that was requested while there were no suggestions opens by
  // itself when they arrive.
  const isOpen = isRequested && !disabled && suggestions.length > 0;
  const { anchorRef, panelRef } = useAnchoredPopover(isOpen, 4);
  const label = t('speakerReview.name');
  const field = useRef<HTMLInputElement>(null);
  // Stays true once the user has typed or chosen a name. From then on a new `value` must not
  // select the text, or the next keystroke would erase what was typed.
  const hasUserChangedName = useRef(false);

  // The name may change while the speakers are loading. Select it again, so that typing still replaces it.
  useLayoutEffect(() => {
    // Without the focus check, a field that the user has left would be selected again.
    const isWaiting = !hasUserChangedName.current && document.activeElement === field.current;
    if (isWaiting) field.current?.select();
  }, [value]);

  function changeName(name: string): void {
    hasUserChangedName.current = true;
    onChange(name);
  }

  function close(): void {
    setRequested(false);
    setActiveIndex(undefined);
  }

  function choose(name: string): void {
    changeName(name);
    close();
  }

  // The first step activates option 0 in either direction. After that the index stops at the ends:
  // with three suggestions, 2 + 1 is clamped back to 2.
  function moveActive(step: number): void {
    setRequested(true);
    const last = suggestions.length - 1;
    setActiveIndex(activeIndex === undefined ? 0 : clamp(activeIndex + step, 0, last));
  }

  function handleKey(event: KeyboardEvent): void {
    // While an input method is composing, Enter and the arrow keys belong to it and must not
    // choose a suggestion.
    if (isComposing(event.nativeEvent)) return;
    // Also undefined if the list has become shorter than the active index.
    const name = isOpen && activeIndex !== undefined ? suggestions[activeIndex] : undefined;
    const act = {
      ArrowDown: () => moveActive(1),
      ArrowUp: () => moveActive(-1),
      Enter: name === undefined ? undefined : () => choose(name),
      Escape: isOpen ? close : undefined,
    }[event.key];
    // Keys without an action keep their normal behaviour, such as Enter with no active option.
    if (!act) return;
    // Stops the arrow keys from moving the caret and Enter from submitting a surrounding form.
    event.preventDefault();
    act();
  }

  return (
    <div ref={anchorRef} className="relative">
      <TextField
        ref={field}
        label={label}
        value={value}
        disabled={disabled}
        maxLength={longestSpeakerName}
        autoComplete="off"
        data-autofocus
        role="combobox"
        aria-expanded={isOpen}
        aria-controls={listId}
        aria-autocomplete="list"
        aria-activedescendant={
          isOpen && activeIndex !== undefined ? `${listId}-${activeIndex}` : undefined
        }
        // Keeps the surrounding dialog open while Escape closes the list.
        data-own-escape={isOpen || undefined}
        onChange={(event) => {
          changeName(event.target.value);
          setRequested(true);
          // New text may bring other suggestions, and the old index could then point at a
          // different name.
          setActiveIndex(undefined);
        }}
        onFocus={(event) => {
          // Selects the whole name, so that typing replaces it.
          event.target.select();
          setRequested(true);
        }}
        onBlur={close}
        onKeyDown={handleKey}
      />
      {isOpen && (
        <div
          ref={panelRef}
          id={listId}
          role="listbox"
          aria-label={label}
          className="z-120 max-h-64 overflow-y-auto rounded-md border border-line bg-panel p-1 shadow-lg"
        >
          {suggestions.map((name, index) => (
            // oxlint-disable-next-line jsx-a11y/click-events-have-key-events -- the field has the keys
            <div
              key={name}
              id={`${listId}-${index}`}
              role="option"
              aria-selected={index === activeIndex}
              tabIndex={-1}
              className={cn('cursor-default rounded-sm px-2.5 py-1.5 text-sm', {
                'bg-surface': index === activeIndex,
              })}
              onPointerEnter={() => setActiveIndex(index)}
              // Keep the focus in the text field. Otherwise, the list would close before the click.
              onPointerDown={(event) => event.preventDefault()}
              onMouseDown={(event) => event.preventDefault()}
              onClick={() => choose(name)}
            >
              {name}
            </div>
          ))}
        </div>
      )}
    </div>
  );
}

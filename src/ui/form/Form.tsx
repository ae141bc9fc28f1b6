import {
  type ComponentProps,
  useContext,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { EnclosingSheet } from './enclosingSheet.ts';
import { RefusedValues } from './fieldError.ts';

/** An error that the browser's validation can't find, for example one that the service has returned. */
export interface ServerFieldError {
  /** Name of the field with the error. Undefined if the error concerns no single field. */
  name?: string;
  reason: string;
}

interface FormProps extends Omit<ComponentProps<'form'>, 'onSubmit' | 'noValidate'> {
  refused?: ServerFieldError;
  /**
   * Called only if all fields are valid. `button` is `null` if the form was submitted without a button. Resolves to
   * whether the input was saved.
   */
  onSubmit: (button: HTMLElement | null) => Promise<boolean>;
}

type Field = HTMLInputElement | HTMLTextAreaElement;

const isField = (element: unknown): element is Field =>
  element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement;

/**
 * Fields use `data-limit` instead of `maxlength`, because with `maxlength` the browser cuts off the end of a pasted
 * text.
 */
const isTooLong = ({ value, dataset }: Field): boolean =>
  value.length > Number(dataset.limit ?? Infinity);

/** Focuses a field with an error. At the edge of the screen, its error message could be hidden. */
function showField(field: Field): void {
  field.focus({ preventScroll: true });
  field.scrollIntoView({ block: 'center' });
}

/** A form that shows its own error messages at the fields, instead of those of the browser. */
export function Form({ refused, onSubmit, children, ...attributes }: FormProps) {
  const { t } = useTranslation();
  const form = useRef<HTMLFormElement>(null);
  const sheet = useContext(EnclosingSheet);
  const [reasons, setReasons] = useState<ReadonlyMap<string, string>>(new Map());

  function reasonOf(field: Field) {
    const { validity, minLength, value, dataset } = field;
    if (isTooLong(field)) return t('common.valueTooLong', { n: value.length, max: dataset.limit! });
    if (validity.valueMissing) return t('common.valueMissing');
    if (validity.tooShort) return t('common.valueTooShort', { min: minLength });
    return validity.valid ? undefined : t('common.valueWrong');
  }

  function showReason(id: string, reason?: string): void {
    if (reasons.get(id) === reason) return;
    const others = [...reasons].filter(([other]) => other !== id);
    setReasons(new Map(reason ? [...others, [id, reason]] : others));
  }

  function submit(button: HTMLElement | null): void {
    const wrong = [...form.current!.elements].filter(isField).filter(reasonOf);
    setReasons(new Map(wrong.map((field) => [field.id, reasonOf(field)!])));
    if (wrong[0]) showField(wrong[0]);
    else void sheet.submit(() => onSubmit(button), form.current!);
  }

  const showRefused = useEffectEvent(({ name, reason }: ServerFieldError) => {
    const field = name && form.current!.elements.namedItem(name);
    if (!isField(field)) return;
    showReason(field.id, reason);
    showField(field);
  });
  useEffect(() => {
    if (refused) showRefused(refused);
  }, [refused]);

  return (
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions -- it hears of its fields
    <form
      {...attributes}
      ref={form}
      noValidate
      onSubmit={(event) => {
        event.preventDefault();
        submit(event.nativeEvent.submitter);
      }}
      onInput={({ target }) => {
        if (isField(target) && (isTooLong(target) || reasons.has(target.id)))
          showReason(target.id, reasonOf(target));
      }}
      // Check a field only when the focus moves to another field. A new error message could move a button away while
      // the user presses the button.
      onBlur={({ target, relatedTarget }) => {
        if (isField(target) && isField(relatedTarget) && target.value)
          showReason(target.id, reasonOf(target));
      }}
    >
      <RefusedValues value={reasons}>{children}</RefusedValues>
    </form>
  );
}

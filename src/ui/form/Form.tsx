import {
  type ComponentProps,
  useContext,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { FollowSubmission } from './followSubmission.ts';
import { RefusedValues } from './fieldError.ts';

/** What the user is told of a value that only the service, or a rule of several fields, could refuse. */
export interface ServerFieldError {
  /** The name of its field, where it is about one. */
  name?: string;
  reason: string;
}

interface FormProps extends Omit<ComponentProps<'form'>, 'onSubmit' | 'noValidate'> {
  refused?: ServerFieldError;
  /**
   * Called only when every field holds what its attributes ask for. `button` is `null` if the form was submitted without
   * one. Tells whether what was typed is saved.
   */
  onSubmit: (button: HTMLElement | null) => Promise<boolean>;
}

type Field = HTMLInputElement | HTMLTextAreaElement;

const isField = (element: unknown): element is Field =>
  element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement;

/** `data-limit` keeps the end of a pasted text, which the browser would cut off because of `maxlength`. */
const isTooLong = ({ value, dataset }: Field): boolean =>
  value.length > Number(dataset.limit ?? Infinity);

/** A form that says at each field, in our own words, why its value is refused. */
export function Form({ refused, onSubmit, children, ...attributes }: FormProps) {
  const { t } = useTranslation();
  const form = useRef<HTMLFormElement>(null);
  const follow = useContext(FollowSubmission);
  const [reasons, setReasons] = useState<ReadonlyMap<string, string>>(new Map());

  function reasonOf(field: Field) {
    const { validity, minLength, value, dataset } = field;
    if (isTooLong(field)) return t('common.valueTooLong', { n: value.length, max: dataset.limit! });
    if (validity.valueMissing) return t('common.valueMissing');
    if (validity.tooShort) return t('common.valueTooShort', { min: minLength });
    return validity.valid ? undefined : t('common.valueWrong');
  }

  function tell(id: string, reason?: string): void {
    if (reasons.get(id) === reason) return;
    const others = [...reasons].filter(([other]) => other !== id);
    setReasons(new Map(reason ? [...others, [id, reason]] : others));
  }

  function submit(button: HTMLElement | null): void {
    const wrong = [...form.current!.elements].filter(isField).filter(reasonOf);
    setReasons(new Map(wrong.map((field) => [field.id, reasonOf(field)!])));
    if (wrong[0]) wrong[0].focus();
    else follow(onSubmit(button), form.current!);
  }

  const tellRefused = useEffectEvent(({ name, reason }: ServerFieldError) => {
    const field = name && form.current!.elements.namedItem(name);
    if (!isField(field)) return;
    tell(field.id, reason);
    field.focus();
  });
  useEffect(() => {
    if (refused) tellRefused(refused);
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
          tell(target.id, reasonOf(target));
      }}
      // A button that is being pressed must not move away under the finger.
      onBlur={({ target, relatedTarget }) => {
        if (isField(target) && isField(relatedTarget) && target.value)
          tell(target.id, reasonOf(target));
      }}
    >
      <RefusedValues value={reasons}>{children}</RefusedValues>
    </form>
  );
}

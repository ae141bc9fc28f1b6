import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Form } from '#ui/form/Form.tsx';

interface VoiceprintEnrollmentConfirmProps {
  confirmed: boolean;
  onConfirmedChange: (confirmed: boolean) => void;
  busy: boolean;
  /** Tells whether it went well. */
  onCommit: () => Promise<boolean>;
  /** By which a button elsewhere saves the voiceprint. */
  formId?: string;
}

/** Has the user say that the samples are of one person, before a voiceprint is made of them. */
export function VoiceprintEnrollmentConfirm({
  confirmed,
  onConfirmedChange,
  busy,
  onCommit,
  formId,
}: VoiceprintEnrollmentConfirmProps) {
  const { t } = useTranslation();
  return (
    <Form
      id={formId}
      className="grid gap-4"
      onSubmit={async () => confirmed && !busy && onCommit()}
    >
      <label className="flex items-start gap-2 text-sm">
        <input
          type="checkbox"
          className="mt-1 accent-accent"
          checked={confirmed}
          disabled={busy}
          onChange={(event) => onConfirmedChange(event.target.checked)}
        />
        {t('voiceprintEnrollment.confirm')}
      </label>
      {!formId && (
        <Button type="submit" className="w-full" loading={busy} disabled={!confirmed}>
          {t('voiceprintEnrollment.commit')}
        </Button>
      )}
    </Form>
  );
}

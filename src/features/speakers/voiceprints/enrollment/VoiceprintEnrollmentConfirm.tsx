import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Checkbox } from '#ui/form/Checkbox.tsx';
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
      <Checkbox checked={confirmed} disabled={busy} onChange={onConfirmedChange}>
        {t('voiceprintEnrollment.confirm')}
      </Checkbox>
      {!formId && (
        <Button type="submit" className="w-full" loading={busy} disabled={!confirmed}>
          {t('voiceprintEnrollment.commit')}
        </Button>
      )}
    </Form>
  );
}

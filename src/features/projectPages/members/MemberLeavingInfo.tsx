import { Checkbox } from '#ui/form/Checkbox.tsx';

interface MemberLeavingInfoProps {
  /** Explains what happens when the member leaves. */
  description: string;
  warning?: string;
  /**
   * Label of the checkbox for also removing the member's recordings from the project. Undefined if there are no
   * recordings.
   */
  takeAlong?: string;
  onTakeAlong: (isWanted: boolean) => void;
}

/** The text and options of the dialog that confirms that a member leaves a project. */
export const MemberLeavingInfo = ({
  description,
  warning,
  takeAlong,
  onTakeAlong,
}: MemberLeavingInfoProps) => (
  <div className="grid gap-3">
    {description}
    {warning && <p>{warning}</p>}
    {takeAlong && <Checkbox onChange={onTakeAlong}>{takeAlong}</Checkbox>}
  </div>
);

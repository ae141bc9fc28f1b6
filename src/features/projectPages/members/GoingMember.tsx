import { Checkbox } from '#ui/form/Checkbox.tsx';

interface GoingMemberProps {
  /** What it means to go. */
  description: string;
  warning?: string;
  /** Offers to take the member's recordings along, if there are any. */
  takeAlong?: string;
  onTakeAlong: (isWanted: boolean) => void;
}

/** What to know and to choose before a member leaves a project. */
export const GoingMember = ({ description, warning, takeAlong, onTakeAlong }: GoingMemberProps) => (
  <div className="grid gap-3">
    {description}
    {warning && <p>{warning}</p>}
    {takeAlong && <Checkbox onChange={onTakeAlong}>{takeAlong}</Checkbox>}
  </div>
);

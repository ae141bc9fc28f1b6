import { Checkbox } from '#ui/form/Checkbox.tsx';

interface GoingMemberProps {
  /** What it means to go. */
  description: string;
  /** Offers to take the member's recordings along, if there are any. */
  takeAlong?: string;
  onTakeAlong: (isWanted: boolean) => void;
}

/** What to know and to choose before a member leaves a project. */
export const GoingMember = ({ description, takeAlong, onTakeAlong }: GoingMemberProps) => (
  <div className="grid gap-3">
    {description}
    {takeAlong && <Checkbox onChange={onTakeAlong}>{takeAlong}</Checkbox>}
  </div>
);

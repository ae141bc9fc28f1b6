import { Button } from '#ui/base/Button.tsx';
import { LogOutIcon } from '#ui/icons/icons.ts';

interface AccountExitsProps {
  /** What the two buttons say, and what the second one means. */
  texts: { logout: string; deletion: string; deletionHint: string };
  onLogout: () => void;
  /** Absent for who may not. */
  onDelete?: () => void;
}

/** The ways out of an account: for now, and for good. */
export const AccountExits = ({ texts, onLogout, onDelete }: AccountExitsProps) => (
  <footer className="grid justify-items-start gap-6">
    <Button variant="secondary" aria-haspopup="dialog" onClick={onLogout}>
      <LogOutIcon size={16} />
      {texts.logout}
    </Button>
    {onDelete && (
      <div>
        <Button
          variant="ghost"
          size="sm"
          aria-haspopup="dialog"
          className="-ml-3 text-danger"
          onClick={onDelete}
        >
          {texts.deletion}
        </Button>
        <p className="text-xs text-muted">{texts.deletionHint}</p>
      </div>
    )}
  </footer>
);

/*
 * Draws the buttons for leaving the account; both only report a click to the parent.
 */
import { Button } from '#ui/base/Button.tsx';
import { LogOutIcon } from '#ui/icons/icons.ts';

interface AccountExitsProps {
  /**
   * These arrive translated, so the component needs no translation hook. The hint stands below the
   * deletion button.
   */
  texts: { logout: string; deletion: string; deletionHint: string };
  onLogout: () => void;
  /**
   * Asks for the deletion but does not carry it out: aria-haspopup promises a dialog first.
   */
  onDelete: () => void;
}

/** Shows the buttons to sign out and to delete the account. */
export const AccountExits = ({ texts, onLogout, onDelete }: AccountExitsProps) => (
  <footer className="grid justify-items-start gap-6">
    <Button variant="secondary" aria-haspopup="dialog" onClick={onLogout}>
      <LogOutIcon size={16} />
      {texts.logout}
    </Button>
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
  </footer>
);

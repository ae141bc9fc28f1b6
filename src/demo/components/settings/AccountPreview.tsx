/*
 * Plays through the account actions on sample values held in React state. The card reports a
 * requested action, and act sends it to the logout question, the binding dialog or a sheet whose
 * form depends on the action. Each form keeps its own entries, closes the sheet through onClose
 * and then shows a toast. Only the nickname and the binding flag outlive a dialog, since they live
 * in AccountPreview itself.
 */
import { useState } from 'react';
import { useLogoutConfirmation } from '#features/account/session/useConfirmedLogout.ts';
import { PasswordInput } from '#features/account/signin/PasswordInput.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { ConfirmDialog } from '#ui/sheet/ConfirmDialog.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { PreviewForm } from './PreviewForm.tsx';
import { type AccountAction, SettingsAccountCard } from './SettingsAccountCard.tsx';

/**
 * Used in the last warning and in the comparison with the typed text, so what is asked for and
 * what is accepted can't drift apart.
 */
const phrase = '注销账号';

/** The warnings before an account is deleted, one for each step. */
const warnings = [
  '注销后将无法继续使用此账号，请先确认需要保留的资料。',
  '请确认你已了解注销影响，并保存需要的内容。',
  `输入“${phrase}”以完成确认。`,
];

/**
 * Walks through the warnings by index: step runs from 0 to 2, and the text field appears only at
 * 2.
 */
function DeletionForm({ onClose }: { onClose: () => void }) {
  const showToast = useToast();
  const [step, setStep] = useState(0);
  const [typed, setTyped] = useState('');
  // Derived from the list, so an added warning moves the phrase check to the new last step.
  const isLast = step === warnings.length - 1;

  // Serves all steps with one submit button: at steps 0 and 1 it moves on, at step 2 it closes the
  // sheet. The phrase isn't compared here; the disabled button holds back the last step until the
  // text matches exactly, spaces included.
  function confirm(): void {
    if (!isLast) {
      setStep(step + 1);
      return;
    }
    onClose();
    showToast('注销流程演示结束，真实账号未受影响', 'success');
  }

  return (
    <PreviewForm
      submitLabel={isLast ? '确认注销（演示）' : '继续'}
      danger
      disabled={isLast && typed !== phrase}
      onSubmit={confirm}
      onCancel={onClose}
    >
      <p>{warnings[step]}</p>
      {isLast && (
        <TextField
          label="确认文字"
          autoComplete="off"
          value={typed}
          onChange={(event) => setTyped(event.target.value)}
        />
      )}
      <p className="text-xs text-muted">这是流程预览，不会注销真实账号。</p>
    </PreviewForm>
  );
}

/**
 * Spread into both password fields, so that they ask for the same things.
 */
const newPassword = { minLength: 8, required: true, autoComplete: 'new-password' };

/** Asks for a new password twice and compares the entries. No password is saved. */
function NewPasswordForm({ onClose }: { onClose: () => void }) {
  const showToast = useToast();
  const [password, setPassword] = useState('');
  const [repeated, setRepeated] = useState('');

  // A mismatch leaves the sheet open with both entries in place for correction. After a match,
  // onClose clears the action, which takes this form out of the sheet's children.
  function save(): void {
    if (password !== repeated) {
      showToast('两次输入的密码不一致', 'error');
      return;
    }
    onClose();
    showToast('密码修改演示已完成，真实密码未变更', 'success');
  }

  return (
    <PreviewForm submitLabel="保存" onSubmit={save} onCancel={onClose}>
      <PasswordInput
        {...newPassword}
        label="新密码"
        placeholder="至少 8 位"
        data-autofocus
        value={password}
        onChange={(event) => setPassword(event.target.value)}
      />
      <PasswordInput
        {...newPassword}
        label="确认新密码"
        placeholder="再次输入新密码"
        value={repeated}
        onChange={(event) => setRepeated(event.target.value)}
      />
    </PreviewForm>
  );
}

interface ProfileFormProps {
  name: string;
  onRename: (name: string) => void;
  onClose: () => void;
}

function ProfileForm({ name, onRename, onClose }: ProfileFormProps) {
  const showToast = useToast();
  // Takes name as its starting value only. Typing changes this draft, and the card keeps the old
  // name until save passes the new one on.
  const [nickname, setNickname] = useState(name);

  function save(): void {
    // In HTML, a required field accepts a value of spaces, so the trimmed text is checked as well:
    // three spaces are refused, and " Ann " is saved as "Ann".
    if (!nickname.trim()) {
      showToast('请填写昵称', 'error');
      return;
    }
    onRename(nickname.trim());
    onClose();
    showToast('演示资料已保存', 'success');
  }

  return (
    <PreviewForm submitLabel="保存" onSubmit={save} onCancel={onClose}>
      <TextField
        label="昵称"
        maxLength={40}
        required
        autoComplete="off"
        data-autofocus
        value={nickname}
        onChange={(event) => setNickname(event.target.value)}
      />
    </PreviewForm>
  );
}

/**
 * The keys are the actions that open the sheet, and the type of the action state derives from
 * them. An entry added here also needs its form in the sheet below.
 */
const titles = { profile: '编辑资料', password: '修改密码', delete: '注销账号' };

/** Shows all account actions with sample data. The user's own account stays unchanged. */
export function AccountPreview({ glass }: { glass: boolean }) {
  const showToast = useToast();
  const [askLogout, logoutQuestion] = useLogoutConfirmation();
  const [name, setName] = useState('林予安');
  const [wechatBound, setWechatBound] = useState(false);
  const [binding, setBinding] = useState(false);
  // Undefined means that the sheet is closed. One value picks both title and form, so two forms
  // can't be open at once.
  const [action, setAction] = useState<keyof typeof titles>();

  const close = () => setAction(undefined);

  // Once 'wechat' and 'logout' are ruled out, the remaining actions are exactly the keys of
  // titles, which is why setAction accepts them. A new action without a title fails to compile
  // here. Logout shows its toast only after a positive answer.
  async function act(requested: AccountAction): Promise<void> {
    if (requested === 'wechat') setBinding(true);
    else if (requested !== 'logout') setAction(requested);
    else if (await askLogout()) showToast('退出登录演示已完成', 'success');
  }

  return (
    <>
      <SettingsAccountCard
        name={name}
        phone="138 0000 2046"
        email="yuan@example.com"
        wechatBound={wechatBound}
        glassCards={glass}
        onAction={act}
      />
      <FloatingSheet
        open={action !== undefined}
        onClose={close}
        title={action && titles[action]}
        className="vl-sheet--fit"
      >
        {action === 'profile' && <ProfileForm name={name} onRename={setName} onClose={close} />}
        {action === 'password' && <NewPasswordForm onClose={close} />}
        {action === 'delete' && <DeletionForm onClose={close} />}
      </FloatingSheet>
      <ConfirmDialog
        open={binding}
        title="绑定微信"
        description="预览微信绑定后的界面状态，不会连接真实微信账号。"
        confirmLabel="完成绑定（演示）"
        onCancel={() => setBinding(false)}
        onConfirm={() => {
          // Nothing sets this back to false, so the card stays in its bound state until the
          // preview unmounts.
          setWechatBound(true);
          setBinding(false);
          showToast('演示操作已完成', 'success');
        }}
      />
      {logoutQuestion}
    </>
  );
}

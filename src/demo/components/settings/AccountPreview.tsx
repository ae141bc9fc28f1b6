import { useState } from 'react';
import { type AccountAction, SettingsAccountCard } from './SettingsAccountCard.tsx';
import { useLogoutConfirmation } from '#features/account/session/useConfirmedLogout.ts';
import { ConfirmDialog } from '#ui/sheet/ConfirmDialog.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { DeletionForm } from './DeletionForm.tsx';
import { NewPasswordForm } from './NewPasswordForm.tsx';
import { ProfileForm } from './ProfileForm.tsx';

const titles = { profile: '编辑资料', password: '修改密码', delete: '注销账号' };

/** Plays through all that can be done with an account, and touches none. */
export function AccountPreview({ glass }: { glass: boolean }) {
  const showToast = useToast();
  const [askLogout, logoutQuestion] = useLogoutConfirmation();
  const [name, setName] = useState('林予安');
  const [wechatBound, setWechatBound] = useState(false);
  const [binding, setBinding] = useState(false);
  const [action, setAction] = useState<keyof typeof titles>();

  const close = () => setAction(undefined);

  async function act(asked: AccountAction): Promise<void> {
    if (asked === 'wechat') setBinding(true);
    else if (asked !== 'logout') setAction(asked);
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
          setWechatBound(true);
          setBinding(false);
          showToast('演示操作已完成', 'success');
        }}
      />
      {logoutQuestion}
    </>
  );
}

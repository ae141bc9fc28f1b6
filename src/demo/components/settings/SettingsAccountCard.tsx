/*
 * Lays out an account's profile, contact and login rows from props alone, and reports what the
 * user asks for as an AccountAction through one callback. It holds no state: what an action opens,
 * and whether a prop such as wechatBound changes afterwards, is up to the caller.
 */
import { AccountExits } from '#features/settings/account/AccountExits.tsx';
import { SettingsCard } from '#features/settings/SettingsCard.tsx';
import { SettingsProfileCard } from '#features/settings/SettingsProfileCard.tsx';
import { SettingsRow } from '#features/settings/SettingsRow.tsx';
import { Button } from '#ui/base/Button.tsx';
import { KeyRoundIcon, MailIcon, MessageCircleIcon, PhoneIcon } from '#ui/icons/icons.ts';
import { Avatar } from '#ui/status/Avatar.tsx';

/**
 * AccountPreview branches on this union and uses what remains after 'wechat' and 'logout' as keys
 * of its sheet titles, so a new member must be handled there too.
 */
export type AccountAction = 'profile' | 'password' | 'wechat' | 'logout' | 'delete';

interface SettingsAccountCardProps {
  name: string;
  avatarUrl?: string;
  /**
   * Empty text counts as not linked: the row then says so in place of the number and shows no
   * mark. The email follows the same rule.
   */
  phone: string;
  email: string;
  wechatBound: boolean;
  glassCards?: boolean;
  onAction: (action: AccountAction) => void;
}

/**
 * Shared by the phone, email and binding rows. One React element may stand in several places, as
 * it is only a description of what to render.
 */
const linked = <span className="text-xs text-muted">已绑定</span>;

/** Shows the details of an account, with buttons to change them. */
export function SettingsAccountCard({
  name,
  avatarUrl,
  phone,
  email,
  wechatBound,
  glassCards,
  onAction,
}: SettingsAccountCardProps) {
  // Builds the props of a button that leads to a dialog, so the hint for assistive technology and
  // the click handler stay together. For 'password', the click reports 'password' to onAction.
  const opens = (action: AccountAction) => ({
    'aria-haspopup': 'dialog' as const,
    onClick: () => onAction(action),
  });
  return (
    <div lang="zh-CN" className="grid gap-6">
      <SettingsProfileCard
        name={name}
        avatar={<Avatar name={name} src={avatarUrl} size={56} />}
        editLabel="编辑资料"
        glass={glassCards}
        onEdit={() => onAction('profile')}
      />
      <SettingsCard glass={glassCards}>
        <h3 className="px-4 py-3 font-semibold">登录与安全</h3>
        <SettingsRow
          icon={PhoneIcon}
          label="手机号"
          value={phone || '未绑定'}
          action={phone && linked}
        />
        <SettingsRow
          icon={MailIcon}
          label="邮箱"
          value={email || '未绑定'}
          action={email && linked}
        />
        <SettingsRow
          icon={KeyRoundIcon}
          label="登录密码"
          value="修改你的登录密码"
          action={
            <Button variant="secondary" size="sm" {...opens('password')}>
              变更
            </Button>
          }
        />
        <SettingsRow
          icon={MessageCircleIcon}
          label="微信"
          value={wechatBound ? '已绑定微信账号' : '绑定后可使用微信登录'}
          action={
            wechatBound ? (
              linked
            ) : (
              <Button variant="secondary" size="sm" {...opens('wechat')}>
                去绑定
              </Button>
            )
          }
        />
      </SettingsCard>
      <AccountExits
        texts={{
          logout: '退出登录',
          deletion: '注销账号',
          deletionHint: '注销后，账号与相关数据将被永久删除。',
        }}
        onLogout={() => onAction('logout')}
        onDelete={() => onAction('delete')}
      />
    </div>
  );
}

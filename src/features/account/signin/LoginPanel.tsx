/*
 * Chooses what stands in the form's place: a spinner, a load failure with a retry, or the panel
 * itself. The store's config and error decide this, and loadConfig is called again on retry with
 * the same store.
 */
import type { ComponentType } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { errorTraceId } from '#transport/failures/errors.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { TraceIdChip } from '#ui/toast/TraceIdChip.tsx';
import { hasWayIn } from './capabilities.ts';
import { AppleInvitePanel } from './external/AppleInvitePanel.tsx';
import { MiniProgramPanel } from './external/MiniProgramPanel.tsx';
import { WechatBindingPanel } from './external/WechatBindingPanel.tsx';
import { loadConfig } from './loadConfig.ts';
import { useLogin, useLoginState } from './LoginContext.ts';
import { CodePanel } from './panels/CodePanel.tsx';
import { LoginForm } from './panels/LoginForm.tsx';
import { PasswordPanel } from './panels/PasswordPanel.tsx';
import { RegisterPanel } from './panels/RegisterPanel.tsx';
import { ResetPanel } from './panels/ResetPanel.tsx';
import type { Panel } from './shownPanel.ts';

/** All panels are in one bundle, because separate bundles would be larger in total. */
const panels: Record<Panel, ComponentType> = {
  sms: CodePanel,
  account: PasswordPanel,
  register: RegisterPanel,
  reset: ResetPanel,
  wechat: WechatBindingPanel,
  apple: AppleInvitePanel,
  miniProgram: MiniProgramPanel,
};

/** Shows the current form as soon as the sign-in methods are loaded. */
export function LoginPanel({ panel }: { panel: Panel }) {
  const { t } = useTranslation();
  const { store, can } = useLogin();
  const config = useLoginState((state) => state.config);
  const error = useLoginState((state) => state.error);
  const Shown = panels[panel];
  // Shared by both failure views: the one for a failed load and the one for a loaded configuration
  // without a usable method.
  const retry = () => loadConfig(store);

  // This check comes first, so the WeChat panel appears even while the configuration is loading or
  // after loading it has failed.
  if (panel === 'wechat') return <Shown />;
  // Without a configuration, an undefined error means that loading is still going on. Once a
  // configuration exists, the error is no longer looked at here, so a panel isn't replaced by the
  // failure view because of it.
  if (!config) {
    return (
      <LoginForm>
        {error === undefined ? (
          // As high as the first form, so that the agreement below doesn't move.
          <output
            className="grid h-108 place-items-center text-muted pointer-coarse:h-114"
            aria-label={t('common.loading')}
          >
            <Spinner size={24} />
          </output>
        ) : (
          <>
            <LoadFailedView
              className="pb-3"
              message={errorMessage(error)}
              cause={error}
              onRetry={retry}
            />
            <TraceIdChip className="justify-self-center" traceId={errorTraceId(error)} />
          </>
        )}
      </LoginForm>
    );
  }
  // Can only be judged after the configuration check above. Earlier, a page that is still loading
  // could be shown as one without any sign-in method.
  if (!hasWayIn(can)) {
    return (
      <LoginForm>
        <LoadFailedView message={t('errors.authConfigUnavailable')} onRetry={retry} />
      </LoginForm>
    );
  }
  return <Shown />;
}

import { Button } from '#ui/base/Button.tsx';
import { useLoginState } from '../LoginContext.ts';

export function SubmitButton({ children }: { children: string }) {
  const attempt = useLoginState((state) => state.attempt);
  return (
    <Button type="submit" size="lg" className="w-full" loading={attempt === 'form'}>
      {children}
    </Button>
  );
}

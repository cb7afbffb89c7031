import { useWatch } from '#core/providers/react.tsx';
import { mayOpenProvider } from './may-open.ts';
import { useNavigator } from './navigator.ts';

/**
 * What a tap on something with a page of its own does. Undefined for members who may not open that page, so that nothing
 * leads them there.
 *
 *     const wayTo = useWayTo();
 *     <SectionRow label={number} onPress={wayTo(salePath(id))} />
 */
export function useWayTo(): (url: string) => (() => void) | undefined {
  const navigator = useNavigator();
  const mayOpen = useWatch(mayOpenProvider);
  return (url) => (mayOpen(url) ? () => void navigator.push(url) : undefined);
}

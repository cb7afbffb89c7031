import { formatPhone } from '#core/phone/phone.ts';
import { sampleStaff } from './sample-shops.ts';

/** Prints the sample logins when the app starts, as the server may run in another window. */
export function howToSignIn({ runsHere }: { readonly runsHere: boolean }): string {
  const members = Object.values(sampleStaff).map((member) => {
    const { name, role, phone, password, pin } = member;
    const note = 'twoFactorSecret' in member ? ', asked for a code too' : '';
    const secrets = [formatPhone(phone, { bare: true }), password.padEnd(13), `PIN ${pin}`];
    return `  ${secrets.join('   ')}   ${name} (${role}${note})`;
  });
  const where = runsHere ? 'here' : 'in the window of the shop server';
  const words = `Sign in with a phone number and its password. Codes and mails that you wait for appear ${where}.`;
  return [words, ...members].join('\n');
}

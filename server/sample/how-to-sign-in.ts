import { formatPhone } from '#core/phone/phone.ts';
import { sampleStaff } from './sample-shops.ts';

/** Tells who starts the server for the first time what to type into the app. */
export function howToSignIn(): string {
  const lines = Object.values(sampleStaff).map(({ name, role, phone, password, pin }) =>
    [formatPhone(phone, { bare: true }), password.padEnd(14), `PIN ${pin}`, `${name}, ${role}`].join('   '),
  );
  return ['Sign in with a phone number and its password:', ...lines].join('\n  ');
}

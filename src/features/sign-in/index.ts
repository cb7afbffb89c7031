// The screens and components that other features show, and the paths to them.

export { DigitsField } from './components/code/digits-field.tsx';
export { OtpCodeStep } from './components/code/otp-code-step.tsx';
export { NewPasswordFields } from './components/password/new-password-fields.tsx';
export { passwordsNotSame } from './components/password/texts.ts';
export { proveIdentity } from './components/proof/prove-identity.tsx';
export { SubmitButton } from './components/submit-button.tsx';
export { getCode } from './texts.ts';

// What other features may use of this one.

export { DigitsField } from './components/code/digits-field.tsx';
export { OtpCodeStep } from './components/code/otp-code-step.tsx';
export { PasswordStrength } from './components/password/password-strength.tsx';
export { confirmNewPassword, newPassword, passwordsNotSame } from './components/password/texts.ts';
export { newPasswordProblems } from './data/new-password-problems.ts';
export { newPinProblems } from './data/new-pin-problems.ts';
export { phoneProblem } from './data/phone-problem.ts';
export { getCode } from './texts.ts';

import { expect, test } from '@playwright/test'
import { register } from './register'

test('a new user creates the PIN of the wallet, forgets it, and chooses another', async ({ page }) => {
  const questions = ['Who was your favourite teacher?', 'On which street did you grow up?', 'What was your first job?']
  const press = (name: string) => page.getByRole('main').getByRole('button', { name }).tap()
  const choose = async (pin: string) => {
    await page.getByRole('textbox', { name: 'New PIN' }).fill(pin)
    await page.getByRole('textbox', { name: 'Repeat PIN' }).fill(pin)
  }
  const told = async (text: string) => {
    await expect(page.getByText(text)).toBeVisible()
    await page.getByRole('button', { name: 'OK' }).tap()
  }

  await register(page)
  await page.request.post('/sandbox/push/MN')
  await expect(page.getByRole('heading', { name: 'Create Wallet PIN' })).toBeVisible()
  await choose('2580')
  for (const [place, question] of questions.entries()) {
    await page.getByLabel(`Question ${place + 1}`).tap()
    await page.getByRole('option', { name: question }).tap()
    await page.getByLabel(`Answer ${place + 1}`).fill(`It is ${place}`)
  }
  await press('Create PIN')
  await told('Your wallet PIN is created successfully')

  await page.getByRole('textbox', { name: 'PIN' }).fill('0852')
  await press('Continue')
  await told('Please enter the correct PIN')
  await press('Forgot your PIN?')
  for (const [place, question] of questions.entries()) {
    await expect(page.getByText(question)).toBeVisible()
    await page.getByLabel('Answer').fill(`It is ${place}`)
    await press('Next')
  }
  await choose('1379')
  await press('Change PIN')
  await told('Your Wallet PIN has been changed')
  await expect(page.getByRole('heading', { name: 'Enter Wallet PIN' })).toBeVisible()
})

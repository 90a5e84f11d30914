// What the app needs of the generated phone projects beyond what their plug-ins bring along.
import { copyFileSync, existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'

const infoPlist = {
  // white signs on the title bar's blue
  UIStatusBarStyle: 'UIStatusBarStyleLightContent',
  NSCameraUsageDescription: 'Kelvora scans payment codes and takes pictures of your documents.',
  NSPhotoLibraryUsageDescription: 'Kelvora takes pictures of your documents from your photos.',
  NSPhotoLibraryAddUsageDescription: 'Kelvora keeps pictures that you take.',
  NSLocationWhenInUseUsageDescription: 'Kelvora shows the companies around you.',
  // never shown, since the app does not ask for this, but the store requires a text
  NSLocationAlwaysAndWhenInUseUsageDescription: 'Kelvora shows the companies around you.',
  NSMicrophoneUsageDescription: 'Kelvora searches for what you say.',
  NSSpeechRecognitionUsageDescription: 'Kelvora searches for what you say.',
}

const androidPermissions = ['ACCESS_COARSE_LOCATION', 'ACCESS_FINE_LOCATION', 'CAMERA', 'POST_NOTIFICATIONS']

const pushEvents = `
    func application(_ application: UIApplication, didRegisterForRemoteNotificationsWithDeviceToken deviceToken: Data) {
        NotificationCenter.default.post(name: .capacitorDidRegisterForRemoteNotifications, object: deviceToken)
    }

    func application(_ application: UIApplication, didFailToRegisterForRemoteNotificationsWithError error: Error) {
        NotificationCenter.default.post(name: .capacitorDidFailToRegisterForRemoteNotifications, object: error)
    }
`

/** Puts each addition that a file lacks before the last `mark`. */
function complete(file, mark, additions) {
  if (!existsSync(file)) return
  const text = readFileSync(file, 'utf8')
  const missing = additions.filter(([sign]) => !text.includes(sign)).map(([, addition]) => addition)
  if (!missing.length) return
  const place = text.lastIndexOf(mark)
  if (place < 0) throw new Error(`${file} is not as expected: it has no ${mark}`)
  writeFileSync(file, text.slice(0, place) + missing.join('') + text.slice(place))
}

/** Sets the iOS that the app needs: the oldest whose web view knows what the code uses and keeps the database's files */
function raiseVersions() {
  const setting = /(?<=platform :ios, '|IPHONEOS_DEPLOYMENT_TARGET = )[\d.]+/g
  for (const file of ['ios/App/Podfile', 'ios/App/App.xcodeproj/project.pbxproj'])
    if (existsSync(file)) writeFileSync(file, readFileSync(file, 'utf8').replace(setting, '16.4'))
}

/** Writes the app's version, and with it a build, since a store takes each build once. One that was raised by hand stays. */
function setAppVersion() {
  const { version } = JSON.parse(readFileSync('package.json', 'utf8'))
  const build = version.split('.').reduce((sum, part) => sum * 100 + parseInt(part), 0)
  const places = {
    'android/app/build.gradle': [/(?<=versionCode )\d+/g, /(?<=versionName ")[^"]+/g],
    'ios/App/App.xcodeproj/project.pbxproj': [/(?<=CURRENT_PROJECT_VERSION = )\d+/g, /(?<=MARKETING_VERSION = )[^;]+/g],
  }
  for (const [file, [builds, versions]] of Object.entries(places)) {
    if (!existsSync(file)) continue
    const text = readFileSync(file, 'utf8')
    writeFileSync(file, text.replace(builds, (given) => Math.max(given, build)).replace(versions, version))
  }
}

/** The sign in the middle of the title bar's blue, at whatever size the screen has */
const androidSplash = `<?xml version="1.0" encoding="utf-8"?>
<layer-list xmlns:android="http://schemas.android.com/apk/res/android">
    <item android:drawable="@color/ic_launcher_background"/>
    <item><bitmap android:gravity="center" android:src="@mipmap/ic_launcher_foreground"/></item>
</layer-list>
`

/** The sign in white, which is shown beside push messages */
const notificationIcon = `<?xml version="1.0" encoding="utf-8"?>
<vector xmlns:android="http://schemas.android.com/apk/res/android"
    android:width="24dp" android:height="24dp" android:viewportWidth="20" android:viewportHeight="20">
    <path android:pathData="M5.5 2.5v15M14.5 2.5L7 10l7.5 7.5" android:strokeColor="#FFFFFF" android:strokeWidth="3.4"/>
</vector>
`

/** The app's own icon and splash screen in place of the framework's; `phone` holds them, drawn from its `icon.svg`. */
function putPictures() {
  const resources = 'android/app/src/main/res'
  if (existsSync(resources)) {
    const framework = /^(mipmap-\w+dpi.ic_launcher\w*|drawable(-(land|port)-\w+)?.splash)\.png$/
    for (const file of readdirSync(resources, { recursive: true }).filter((name) => framework.test(name)))
      rmSync(`${resources}/${file}`)
    for (const [from, to] of Object.entries({ icon: '', round: '_round', foreground: '_foreground' }))
      copyFileSync(`phone/${from}.png`, `${resources}/mipmap-xxxhdpi/ic_launcher${to}.png`)
    writeFileSync(`${resources}/drawable/splash.xml`, androidSplash)
    writeFileSync(`${resources}/drawable/notification.xml`, notificationIcon)
    const background = `${resources}/values/ic_launcher_background.xml`
    writeFileSync(background, readFileSync(background, 'utf8').replace('#FFFFFF', '#0B5680'))
  }
  const assets = 'ios/App/App/Assets.xcassets'
  if (existsSync(assets)) {
    copyFileSync('phone/icon.png', `${assets}/AppIcon.appiconset/AppIcon-512@2x.png`)
    for (const copy of ['', '-1', '-2'])
      copyFileSync('phone/splash.png', `${assets}/Splash.imageset/splash-2732x2732${copy}.png`)
  }
}

/**
 * The store requires a reason why the preferences plug-in reads settings that the phone stores. This one says that they
 * are the app's own.
 */
const privacyReasons = `<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
<dict>
	<key>NSPrivacyAccessedAPITypes</key>
	<array>
		<dict>
			<key>NSPrivacyAccessedAPIType</key>
			<string>NSPrivacyAccessedAPICategoryUserDefaults</string>
			<key>NSPrivacyAccessedAPITypeReasons</key>
			<array>
				<string>CA92.1</string>
			</array>
		</dict>
	</array>
</dict>
</plist>
`

/** Writes the reasons into a file that the iOS project packs into the app. One that exists stays: it may say more. */
function explainPrivacy() {
  const name = 'PrivacyInfo.xcprivacy'
  if (!existsSync('ios/App/App') || existsSync(`ios/App/App/${name}`)) return
  writeFileSync(`ios/App/App/${name}`, privacyReasons)
  const file = `4B454C564F52410000000001 /* ${name} */`
  const resource = `4B454C564F52410000000002 /* ${name} in Resources */`
  const reference = `{isa = PBXFileReference; lastKnownFileType = text.xml; path = ${name}; sourceTree = "<group>"; }`
  const places = {
    '/* End PBXBuildFile section */': `\t\t${resource} = {isa = PBXBuildFile; fileRef = ${file}; };\n`,
    '/* End PBXFileReference section */': `\t\t${file} = ${reference};\n`,
    '504EC3131FED79650016851F /* Info.plist */,': `${file},\n\t\t\t\t`,
    '504EC30F1FED79650016851F /* Assets.xcassets in Resources */,': `${resource},\n\t\t\t\t`,
  }
  for (const [mark, entry] of Object.entries(places))
    complete('ios/App/App.xcodeproj/project.pbxproj', mark, [[entry, entry]])
}

/** The Android that the store asks for; a project that exists keeps the one that it was made for. */
const ANDROID = 36
export function stopAtOldProject() {
  const file = 'android/variables.gradle'
  if (!existsSync(file)) return
  const made = Number(/targetSdkVersion = (\d+)/.exec(readFileSync(file, 'utf8'))?.[1])
  if (made >= ANDROID) return
  console.error(
    `The project in "android" is made for API ${made}, and the store takes ${ANDROID}. Move the folders "android" and ` +
      '"ios" away, run this again, and take over what you had changed there, such as google-services.json.',
  )
  process.exit(1)
}

export function completePhoneProjects() {
  putPictures()
  raiseVersions()
  setAppVersion()
  explainPrivacy()
  complete(
    'ios/App/App/Info.plist',
    '</dict>',
    Object.entries(infoPlist).map(([key, text]) => [key, `\t<key>${key}</key>\n\t<string>${text}</string>\n`]),
  )
  complete('ios/App/App/AppDelegate.swift', '}', [['capacitorDidRegisterForRemoteNotifications', pushEvents]])
  complete(
    'android/app/src/main/AndroidManifest.xml',
    '</manifest>',
    androidPermissions.map((name) => [name, `    <uses-permission android:name="android.permission.${name}" />\n`]),
  )
  complete(
    'android/app/src/main/AndroidManifest.xml',
    '</application>',
    Object.entries({ color: '@color/notification', icon: '@drawable/notification' }).map(([what, resource]) => {
      const name = `com.google.firebase.messaging.default_notification_${what}`
      return [name, `    <meta-data android:name="${name}" android:resource="${resource}" />\n    `]
    }),
  )
  const styles = 'android/app/src/main/res/values/styles.xml'
  complete(styles, '</resources>', [['"notification"', '    <color name="notification">#00FF00</color>\n']])
  // the colour until there is a page, and behind the bars of the system where the page does not reach beneath them
  complete(styles, '<item name="android:background">@null</item>', [
    ['windowBackground', '<item name="android:windowBackground">#0B5680</item>\n        '],
  ])
  complete(styles, '<item name="android:background">@drawable/splash</item>', [
    ['windowSplashScreenBackground', '<item name="windowSplashScreenBackground">#0B5680</item>\n        '],
  ])
}

/** Tells which settings are missing, and that the phone will lack what they are for. */
export async function tellWhatIsMissing() {
  const { loadEnv } = await import('vite')
  const given = loadEnv('production', '.')
  const known = new Set(readFileSync('src/env.d.ts', 'utf8').match(/VITE_\w+/g))
  const missing = [...known].filter((name) => !given[name])
  if (missing.length)
    console.warn(`\nNot set, so the phone will lack it (see "Settings" in the README):\n  ${missing.join('\n  ')}`)
  if (!existsSync('android/app/google-services.json'))
    console.warn('\nNo push messages on Android: put google-services.json into android/app, and run this again.')
}
